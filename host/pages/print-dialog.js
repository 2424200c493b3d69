/* global document, window */
// Fills an empty window with a document and prints it through the print dialog. True once the dialog has closed.
async html => {
  document.open();
  document.write(html);
  document.close();
  const style = document.createElement('style');
  style.textContent = '* { print-color-adjust: exact }';
  document.head.append(style);
  await document.fonts.ready;
  await Promise.all([...document.images].map(image => image.decode().catch(() => {})));
  const closed = new Promise(resolve => window.addEventListener('afterprint', resolve));
  window.print();
  await closed;
  return true;
};
