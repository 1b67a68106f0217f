const dataUrl = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });

/**
 * The page's fonts as a style sheet, because a picture cannot load any. `html-to-image` could collect them itself, but
 * changes a document's base address for that, which the Content-Security-Policy forbids.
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
