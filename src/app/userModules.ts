import { registerUser as registerAccounts } from '../accounts/feature';
import { registerUser as registerCharts } from '../trading/charts/register';
import { registerUser as registerHub } from '../trading/model/registerHub';
import { registerUser as registerInstruments } from '../trading/model/registerInstruments';
import { registerUser as registerOrders } from '../trading/model/registerOrders';
import { registerUser as registerPortfolio } from '../trading/model/registerPortfolio';
import type { FeatureModule } from './modules';
import { registerUser as registerPreparation } from './prepareData';
import { registerUser as registerApp } from './register';

export const userModules: readonly FeatureModule[] = [
  { name: 'App', register: registerApp },
  { name: 'Accounts', register: registerAccounts },
  { name: 'Instruments', register: registerInstruments },
  { name: 'Hub', register: registerHub },
  { name: 'Portfolio', register: registerPortfolio },
  { name: 'Orders', register: registerOrders },
  { name: 'Charts', register: registerCharts },
  { name: 'Preparation', register: registerPreparation },
];
