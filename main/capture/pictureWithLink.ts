import { escapeHtml } from '@vondrel/bridge';

/** HTML for the clipboard: the picture with its link below. */
export function pictureWithLink(dataUrl: string, link: string): string {
  const [src, href] = [escapeHtml(dataUrl), escapeHtml(link)];
  return (
    '<div style="font:14px sans-serif">' +
    `<div><img src="${src}" style="max-width:100%"></div>` +
    `<a href="${href}">${href}</a></div>`
  );
}
