/** Whether code could not be read because a newer version has taken its place. An installed app has all of its code. */
export async function isReleaseGone(_failure: unknown): Promise<boolean> {
  return false;
}
