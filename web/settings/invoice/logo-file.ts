export const LOGO_TYPES = ['image/png', 'image/jpeg', 'image/webp'];

const LARGEST = 300 * 1024;

type LogoProblem = 'receiptLogoBadType' | 'receiptLogoTooLarge';

export function logoProblem({ type, size }: Pick<File, 'type' | 'size'>): LogoProblem | null {
  if (!LOGO_TYPES.includes(type)) return 'receiptLogoBadType';
  return size > LARGEST ? 'receiptLogoTooLarge' : null;
}

export const readAsDataUrl = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
