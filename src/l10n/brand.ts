/** In the order of the build setting's numbers. */
const brands = ['qrv', 'tessan-cn', 'vorlen'] as const;

export type Brand = (typeof brands)[number];

export const brand: Brand = brands[Number(import.meta.env.APPLICATION_TYPE ?? 0)] ?? 'qrv';
