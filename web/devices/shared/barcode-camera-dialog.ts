export { BarcodeCameraDialog, type ScanResultCard } from '../camera/barcode-camera-dialog.ts';
