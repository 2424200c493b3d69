/** Pictures of products: to show, take, shrink and store them. */
export { PhotoCaptureDialog } from '../pictures/photo-capture-dialog.ts';
export { ProductImageService } from '../../api/product-image-service.ts';
export {
  PICTURE_FILE_TYPES,
  PictureReadError,
  PictureTooLargeError,
  decodePicture,
  shrinkPicture,
} from '../pictures/shrink-picture.ts';
