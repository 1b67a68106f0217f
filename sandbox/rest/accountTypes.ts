/** Types of trading account, with their numbers in the API. */
export const accountTypes = [
  { name: 'ecn', title: 'ECN', minSpread: '0.1' },
  { name: 'stp', title: 'STP', minSpread: '1.2' },
  { name: 'mini', title: 'Mini', minSpread: '1.4' },
  { name: 'pro', title: 'Pro', minSpread: '0.1' },
  { name: 'premier', title: 'Premier', minSpread: '0' },
  { name: 'cent', title: 'Cent', minSpread: '1.5' },
] as const;

/** In dollars, for all types: the form of a deposit shows the limit of its way to pay. */
export const firstDeposit = '10';
