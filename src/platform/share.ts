/** Hands something to the phone's own share sheet. False where that cannot take it; a sheet that was closed has done its work. */
export async function share(data: ShareData): Promise<boolean> {
  if (!navigator.canShare?.(data)) return false;
  try {
    await navigator.share(data);
    return true;
  } catch (error) {
    return error instanceof DOMException && error.name === 'AbortError';
  }
}
