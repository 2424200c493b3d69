/** Scanners and label printers know no other characters. */
export const isBarcode = (code: string): boolean => /^[A-Za-z0-9._-]*$/.test(code);
