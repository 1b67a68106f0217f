/** In the order of the build setting's numbers. */
const brands = ['qrv', 'tessan-cn', 'vorlen'] as const;

export type Brand = (typeof brands)[number];

export const brand: Brand = brands[Number(import.meta.env.APPLICATION_TYPE ?? 0)] ?? 'qrv';

/** Name of the company in texts, which know two. */
export const textBrandOf = (of: Brand): 'qrv' | 'vorlen' => (of === 'vorlen' ? 'vorlen' : 'qrv');

/** Name of the app where the phone shows it. */
export const appName = brand === 'vorlen' ? 'Vorlen' : 'QRV';
