let shownBy = 0;

const update = (): void => {
  const element = document.getElementById('splash');
  if (element) element.hidden = shownBy === 0;
};

/** The logo that `index.html` contains. */
export const splash = {
  /** Shows the logo until the returned function is called. */
  show(): () => void {
    shownBy++;
    update();
    return () => {
      shownBy--;
      update();
    };
  },
  /** Called when the first page is ready: from then on the logo is only visible where a page shows it. */
  settle: update,
};
