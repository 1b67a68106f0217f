const shortest = 2;
const longest = 74;
/** In scripts with one character per word or syllable, a single character is a valid name: 王, 김. */
const wordSign = /^[\p{Script=Han}\p{Script=Hangul}]/u;

/** A name must not start with punctuation or invisible characters. */
const beginning = /^[^!-<>-@[-`{-~\u0080-\u00B7\u2000-\u206F№]/;
/**
 * Punctuation between parts of a name stands alone: `O'Neil-Smith, Jr.` No character matches two parts of the pattern;
 * otherwise long names could take forever.
 */
const whole =
  /^[^!-<>-@[-`{-~\u0080-\u00B7\u20A0-\u20BF“‘’№]?(?:[^!-/:-@[-`{-~\u0080-\u00B7\u2000-\u206F\uFF61-\uFF9F\uFFA0-\uFFDC\uFFE8-\uFFEE][,.'-]?)*$/;

type NameFault = 'required' | 'short' | 'unreal' | 'long' | 'invalid';

/** Many keyboards type the apostrophe of O'Neil as a quotation mark. */
export const normalizeName = (text: string): string => text.trim().replace(/[‘’]/g, "'");

export function nameFault(text: string): NameFault | undefined {
  const name = normalizeName(text);
  if (!name) return 'required';
  if (name.length < shortest && !wordSign.test(name)) return 'short';
  if (!beginning.test(name)) return 'unreal';
  if (name.length > longest) return 'long';
  return whole.test(name) ? undefined : 'invalid';
}
