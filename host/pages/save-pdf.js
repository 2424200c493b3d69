/* global window, atob */
// Shows the system's save dialog over the window. Gives the file's name, or false when the user cancels.
async (suggestedName, base64) => {
  const types = [{ description: 'PDF', accept: { 'application/pdf': ['.pdf'] } }];
  try {
    const file = await window.showSaveFilePicker({ suggestedName, types });
    const stream = await file.createWritable();
    await stream.write(Uint8Array.from(atob(base64), character => character.charCodeAt(0)));
    await stream.close();
    return file.name;
  } catch (error) {
    if (error.name === 'AbortError') return false;
    throw error;
  }
};
