import type { Notice } from './facts';

/** Keeps the page where it is: other addresses and new windows are reported, and not opened. */
export function guardLeaving(notify: (notice: Notice) => void): void {
  const report = (url: string) => {
    const { protocol, origin } = new URL(url);
    // Other addresses, such as `blob:`, can't be opened outside the application.
    if (/^(https?|mailto):$/.test(protocol) && origin !== location.origin)
      notify({ kind: 'outside', url });
  };

  window.open = (url) => {
    if (url) report(new URL(url, location.href).href);
    return null;
  };
  const onClick = (event: MouseEvent) => {
    if (event.defaultPrevented || event.button > 1) return;
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (!link?.href || link.protocol === 'javascript:') return;
    const newWindow =
      event.button === 1 ||
      event.ctrlKey ||
      event.metaKey ||
      event.shiftKey ||
      (/^_?[a-z]/i.test(link.target) && !/^_(self|top|parent)$/i.test(link.target));
    if (!newWindow && link.origin === location.origin) return;
    if (link.hasAttribute('download') && !newWindow) return;
    event.preventDefault();
    report(link.href);
  };
  addEventListener('click', onClick);
  addEventListener('auxclick', onClick);

  // Catches every other way to another document, such as a script that sets `location`, or a link
  // to `about:blank` or `blob:`.
  window.navigation?.addEventListener('navigate', (event) => {
    const { destination, navigationType } = event;
    if (destination.sameDocument || navigationType === 'reload' || event.downloadRequest !== null)
      return;
    event.preventDefault();
    report(destination.url);
  });

  // Runs before the page's own listeners, so that none of them can ask the user whether to close
  // the page.
  addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), true);
}
