import { deviceTime } from './deviceTime';
import { CMD, joinChunks } from './escPos';
import { html, page } from './html';
import { divider, lines, twoCol } from './receiptLines';

/** A short slip that shows whether texts, width and cut come out right. */
export function buildTestPrint(label: string, { cols = 32, autoCut = true, openDrawer = false } = {}): Uint8Array {
  const now = deviceTime(Date.now());
  return joinChunks([
    CMD.init,
    CMD.alignCenter,
    CMD.boldOn,
    'QUORVEL TERMINAL\n',
    CMD.boldOff,
    `${label}\n`,
    CMD.alignLeft,
    divider(cols),
    ...lines([twoCol('Columns', String(cols), cols), twoCol('Printed', `${now?.day} ${now?.time}`, cols)]),
    divider(cols),
    'If this slip is readable and the\nline above spans the full paper\nwidth, the printer is configured\ncorrectly.\n',
    '\n\n\n',
    ...(openDrawer ? [CMD.drawerKick] : []),
    ...(autoCut ? [CMD.fullCut] : []),
  ]);
}

export function testPageHtml(label: string): string {
  return page(
    'Test print',
    html`
      <h1>Printer test</h1>
      <p>${label} · full page (A4)</p>
      <p class="muted">If you can read this, A4 printing works.</p>
    `,
  );
}
