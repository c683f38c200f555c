const ASKED = 'asked-in-vain';

/**
 * Whether code could not be read because a newer version has taken its place: the server answers, and doesn't have the
 * file. A file that is still missing after the page was loaded anew is missing for another reason.
 */
export async function isReleaseGone(failure: unknown): Promise<boolean> {
  const { request } = failure as { request?: string };
  if (!request || sessionStorage.getItem(ASKED) === request) return false;
  const reply = await fetch(request, { method: 'HEAD', cache: 'no-store' }).catch(() => null);
  if (reply?.status !== 404 && reply?.status !== 410) return false;
  sessionStorage.setItem(ASKED, request);
  return true;
}
