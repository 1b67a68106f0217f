import { writeFileSync } from 'node:fs';
import colors from '../../../assets/colors.json';
import { colorsCss } from './colorSets';

writeFileSync(new URL('./colors.css', import.meta.url), colorsCss(colors));
