/** Tells the cashier by vibration and a beep that a code was read, as far as the device can. */
export class HitSignal {
  private sound?: AudioContext;

  give(): void {
    try {
      navigator.vibrate?.(60);
      this.beep();
    } catch {
      // The code counts without it.
    }
  }

  close(): void {
    this.sound?.close().catch(() => {});
  }

  private beep(): void {
    this.sound ??= new AudioContext();
    const { sound } = this;
    if (sound.state === 'suspended') sound.resume().catch(() => {});
    const now = sound.currentTime;
    const tone = new OscillatorNode(sound, { type: 'square', frequency: 1180 });
    const volume = new GainNode(sound, { gain: 0.0001 });
    volume.gain.setValueAtTime(0.0001, now);
    volume.gain.exponentialRampToValueAtTime(0.18, now + 0.008);
    volume.gain.exponentialRampToValueAtTime(0.0001, now + 0.1);
    tone.connect(volume).connect(sound.destination);
    tone.start(now);
    tone.stop(now + 0.11);
  }
}
