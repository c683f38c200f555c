import { takeFocus } from './focus';
import { whenDrawn } from './whenDrawn';

let shown: HTMLIFrameElement | null = null;

/** The print library would print the app's own page here, so the document gets a hidden frame that prints itself. */
export async function printDocument(html: string): Promise<void> {
  // Building a long document has kept the page busy, and handing it over will again.
  await whenDrawn();
  // Some browsers go on reading the frame after `print` returns, so it stays until the next document.
  shown?.remove();
  const frame = document.createElement('iframe');
  shown = frame;
  frame.title = 'Printed document';
  frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
  frame.style.cssText = 'position: fixed; width: 0; height: 0; border: 0; visibility: hidden';
  // Nobody sees the frame: laid out for the screen, too, a long report would take twice as long.
  frame.srcdoc = html.replace('</head>', '<style>@media screen { body { display: none } }</style></head>');
  await new Promise((loaded) => {
    frame.addEventListener('load', loaded, { once: true });
    document.body.append(frame);
  });
  const giveFocusBack = takeFocus();
  frame.contentWindow?.focus();
  frame.contentWindow?.print();
  // Else the frame would swallow the next keys, and with them what a barcode scanner types.
  frame.blur();
  giveFocusBack();
}

/** A browser makes its PDF files in the print dialog. */
export async function shareAsPdf(html: string): Promise<void> {
  await printDocument(html);
}
