// Builds the app into dist/.
import { buildApp, checkNode, installPackages } from './prepare.mjs';

checkNode();
installPackages();
await buildApp();
console.log('The app is in dist/.');
