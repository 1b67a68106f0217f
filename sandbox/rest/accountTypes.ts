/** Types of trading account, with their numbers in the API. */
export const accountTypes = [
  { name: 'ecn', title: 'ECN', minSpread: '0.1', firstDeposit: '50' },
  { name: 'stp', title: 'STP', minSpread: '1.2', firstDeposit: '50' },
  { name: 'mini', title: 'Mini', minSpread: '1.4', firstDeposit: '25' },
  { name: 'pro', title: 'Pro', minSpread: '0.1', firstDeposit: '500' },
  { name: 'premier', title: 'Premier', minSpread: '0', firstDeposit: '5000' },
  { name: 'cent', title: 'Cent', minSpread: '1.5', firstDeposit: '10' },
] as const;
