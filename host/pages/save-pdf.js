/* global window, atob */
// Shows the system's save dialog over the window. Tells what the file is called, or what went wrong.
async (suggestedName, base64) => {
  const types = [{ description: 'PDF', accept: { 'application/pdf': ['.pdf'] } }];
  try {
    const file = await window.showSaveFilePicker({ suggestedName, types });
    const stream = await file.createWritable();
    await stream.write(Uint8Array.from(atob(base64), character => character.charCodeAt(0)));
    await stream.close();
    return { name: file.name };
  } catch (error) {
    return { isCancelled: error.name === 'AbortError', error: error.message };
  }
};
