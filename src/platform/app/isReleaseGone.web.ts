const MISSING = 'missing-code';

/**
 * Whether code could not be loaded because a newer version has replaced it: the server answers, but no longer has the
 * file. If the same file is still missing after a reload, there is another reason.
 */
export async function isReleaseGone(failure: unknown): Promise<boolean> {
  const { request } = failure as { request?: string };
  if (!request || sessionStorage.getItem(MISSING) === request) return false;
  const reply = await fetch(request, { method: 'HEAD', cache: 'no-store' }).catch(() => null);
  if (reply?.status !== 404 && reply?.status !== 410) return false;
  sessionStorage.setItem(MISSING, request);
  return true;
}
