/**
 * All browsers let a worker write to the private storage, but few let the page itself. The worker's code is a text
 * because a file might have to be loaded while the connection is down.
 */
const WRITER = `
  let file, size = 0;
  onmessage = async ({ data }) => {
    try {
      if (data === null) {
        file?.flush();
        file?.close();
      } else {
        file ??= await open(name.split('/'));
        const bytes = new Uint8Array(await data.arrayBuffer());
        const written = file.write(bytes, { at: size });
        size += written;
        // On a full disk some browsers write less than they were given, and throw nothing.
        if (written < bytes.length) throw 'ENOSPC';
      }
      postMessage(null);
    } catch (error) {
      postMessage(String(error));
    }
  };
  async function open(path) {
    let folder = await navigator.storage.getDirectory();
    for (const piece of path.slice(0, -1)) folder = await folder.getDirectoryHandle(piece);
    const handle = await folder.getFileHandle(path.at(-1));
    const opened = await handle.createSyncAccessHandle();
    opened.truncate(0);
    return opened;
  }
`;

/** Fills a file of the browser's private storage, and leaves none behind when that fails. */
export async function fillPrivateFile(
  path: string,
  fill: (write: (data: Blob) => Promise<void>) => Promise<void>,
): Promise<File> {
  const { folder, name } = await locate(path);
  const handle = await folder.getFileHandle(name, { create: true });
  const script = URL.createObjectURL(new Blob([WRITER], { type: 'text/javascript' }));
  const worker = new Worker(script, { name: path });
  const send = (data: Blob | null) =>
    new Promise<void>((resolve, reject) => {
      worker.onmessage = (reply: MessageEvent<string | null>) =>
        reply.data === null ? resolve() : reject(new Error(reply.data));
      worker.postMessage(data);
    });
  try {
    await fill(send);
    await send(null);
  } catch (error) {
    await send(null).catch(() => {});
    await folder.removeEntry(name).catch(() => {});
    throw error;
  } finally {
    worker.terminate();
    URL.revokeObjectURL(script);
  }
  return handle.getFile();
}

/** The folders on the way there are made. */
export async function locate(path: string): Promise<{ folder: FileSystemDirectoryHandle; name: string }> {
  const pieces = path.split('/');
  const name = pieces.pop() ?? '';
  let folder = await navigator.storage.getDirectory();
  for (const piece of pieces) folder = await folder.getDirectoryHandle(piece, { create: true });
  return { folder, name };
}
