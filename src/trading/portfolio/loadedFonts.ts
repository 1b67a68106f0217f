const dataUrl = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });

/**
 * The letters that the page is written with, as a style sheet for a picture, which can load nothing. `html-to-image` would
 * look for them by changing the base address of a document, and the app's Content-Security-Policy forbids that.
 */
export async function loadedFonts(): Promise<string> {
  const loaded = new Set([...document.fonts].filter(({ status }) => status === 'loaded').map((font) => font.unicodeRange));
  const faces = [...document.styleSheets].flatMap(({ cssRules, href }) =>
    [...cssRules]
      .filter((rule) => rule instanceof CSSFontFaceRule)
      .filter(({ style }) => loaded.has(style.getPropertyValue('unicode-range') || 'U+0-10FFFF'))
      .map(async ({ cssText }) => {
        const [, address = ''] = /url\("?([^")]+)"?\)/.exec(cssText) ?? [];
        const font = await fetch(new URL(address, href ?? document.baseURI));
        return cssText.replace(address, await dataUrl(await font.blob()));
      }),
  );
  return (await Promise.all(faces)).join('\n');
}
