let shownBy = 0;

const update = (): void => {
  const element = document.getElementById('splash');
  if (element) element.hidden = shownBy === 0;
};

/** The mark that stands in the page from its first moment on. */
export const splash = {
  /** For a page that has nothing else to show, until the returned function is called. */
  show(): () => void {
    shownBy++;
    update();
    return () => {
      shownBy--;
      update();
    };
  },
  /** The first page is there: from now on the mark is seen only where a page shows it. */
  settle: update,
};
