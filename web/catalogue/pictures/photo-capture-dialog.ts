import {
  Component,
  DestroyRef,
  type ElementRef,
  afterNextRender,
  inject,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { LucideSwitchCamera } from '@lucide/angular';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { pictureTexts } from './texts.ts';

const QUALITY = 0.92;
const refusals = ['NotAllowedError', 'SecurityError'];

/** Takes one photo with the device's camera. Present while it is open; shown only where `isSupported`. */
@Component({
  selector: 'app-photo-capture-modal',
  imports: [Dialog, LucideSwitchCamera, Spinner],
  templateUrl: './photo-capture-dialog.html',
  styleUrl: './photo-capture-dialog.css',
})
export class PhotoCaptureDialog {
  readonly captured = output<File>();
  readonly closed = output();

  protected readonly t = injectTexts(pictureTexts);
  protected readonly state = signal<'starting' | 'live' | 'denied' | 'failed'>('starting');
  protected readonly canSwitch = signal(false);

  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private stream?: MediaStream;
  private devices: MediaDeviceInfo[] = [];
  /** None: whichever the device takes for its rear camera. */
  private deviceIndex = -1;
  /** The camera that was asked for last; what an earlier request gives is no longer wanted. */
  private request = 0;

  static get isSupported(): boolean {
    return isSecureContext && !!navigator.mediaDevices?.getUserMedia;
  }

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stop());
    afterNextRender(() => this.start());
  }

  protected async start(): Promise<void> {
    this.stop();
    const { request } = this;
    this.state.set('starting');
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: false, video: this.wanted() });
      if (request !== this.request) return stopTracks(stream);
      this.stream = stream;
      const video = this.video().nativeElement;
      video.srcObject = stream;
      await video.play();
      if (request !== this.request) return;
      this.state.set('live');
      await this.listCameras();
    } catch (error) {
      if (request !== this.request) return;
      this.state.set(error instanceof Error && refusals.includes(error.name) ? 'denied' : 'failed');
    }
  }

  protected switchCamera(): void {
    this.deviceIndex = (this.deviceIndex + 1) % this.devices.length;
    void this.start();
  }

  protected shoot(): void {
    const video = this.video().nativeElement;
    if (this.state() !== 'live' || !video.videoWidth) return;
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: video.videoWidth, height: video.videoHeight });
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    this.stop();
    canvas.toBlob(
      photo => {
        if (!photo) return this.closed.emit();
        this.captured.emit(new File([photo], `photo-${Date.now()}.jpg`, { type: 'image/jpeg' }));
      },
      'image/jpeg',
      QUALITY,
    );
  }

  protected close(): void {
    this.stop();
    this.closed.emit();
  }

  private wanted(): MediaTrackConstraints {
    const device = this.devices[this.deviceIndex];
    if (device) return { deviceId: { exact: device.deviceId } };
    return { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 960 } };
  }

  private async listCameras(): Promise<void> {
    const all = await navigator.mediaDevices.enumerateDevices().catch(() => []);
    this.devices = all.filter(({ kind }) => kind === 'videoinput');
    this.canSwitch.set(this.devices.length > 1);
  }

  private stop(): void {
    this.request++;
    if (this.stream) stopTracks(this.stream);
    this.stream = undefined;
  }
}

const stopTracks = (stream: MediaStream): void => stream.getTracks().forEach(track => track.stop());
