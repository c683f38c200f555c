/** Whether code could not be loaded because a newer version has replaced it. An installed app has all of its code. */
export async function isReleaseGone(_failure: unknown): Promise<boolean> {
  return false;
}
