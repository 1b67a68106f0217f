/** Run with `npx tsx src/design/theme/writeColors.ts` after a change of `assets/colors.json`. */
import { writeFileSync } from 'node:fs';
import colors from '../../../assets/colors.json';
import { colorsCss } from './colorSets';

writeFileSync(new URL('./colors.css', import.meta.url), colorsCss(colors));
