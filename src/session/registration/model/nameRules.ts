const shortest = 2;
const longest = 74;
/** Signs that write a whole word or syllable: one of them is a name, as in 王 or 김. */
const wordSign = /^[\p{Script=Han}\p{Script=Hangul}]/u;

/** Signs of the keyboard and invisible marks: no name begins with one. */
const beginning = /^[^!-<>-@[-`{-~\u0080-\u00B7\u2000-\u206F№]/;
/** Signs between parts of a name stand alone: `O'Neil-Smith, Jr.` No letter fits two parts of the pattern, else a long name would take for ever. */
const whole =
  /^[^!-<>-@[-`{-~\u0080-\u00B7\u20A0-\u20BF“‘’№]?(?:[^!-/:-@[-`{-~\u0080-\u00B7\u2000-\u206F\uFF61-\uFF9F\uFFA0-\uFFDC\uFFE8-\uFFEE][,.'-]?)*$/;

type NameFault = 'required' | 'short' | 'unreal' | 'long' | 'invalid';

/** Many keyboards write the apostrophe of O'Neil as a quotation mark. */
export const normalizeName = (text: string): string => text.trim().replace(/[‘’]/g, "'");

/** What is wrong with a first or last name. */
export function nameFault(text: string): NameFault | undefined {
  const name = normalizeName(text);
  if (!name) return 'required';
  if (name.length < shortest && !wordSign.test(name)) return 'short';
  if (!beginning.test(name)) return 'unreal';
  if (name.length > longest) return 'long';
  return whole.test(name) ? undefined : 'invalid';
}
