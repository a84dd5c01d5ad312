/**
 * Makes small media files in the browser and returns them as object URLs, which stay valid until
 * revoked or until the document goes. The tone is computed at this many samples a second; the
 * video is recorded from a canvas in real time.
 */
const RATE = 8000;

/** A quiet tone of that many seconds, as a file. */
export function recordTone(seconds: number): string {
  // Unsigned 8-bit samples rest at 128, so a swing of 20 stays between 108 and 148.
  const samples = Uint8Array.from({ length: RATE * seconds }, (_, at) => 128 + 20 * Math.sin(at / 4));
  const header = new DataView(new ArrayBuffer(44));
  const write = (at: number, text: string): void =>
    Array.from(text).forEach((letter, index) => header.setUint8(at + index, letter.charCodeAt(0)));
  write(0, "RIFF");
  // The size leaves out the first 8 bytes: 44 - 8 = 36, plus the samples. One second gives 8036.
  // WAVE numbers are little-endian, hence true.
  header.setUint32(4, 36 + samples.length, true);
  write(8, "WAVEfmt ");
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, RATE, true);
  // Bytes per second equal the rate because a sample is one byte on one channel.
  header.setUint32(28, RATE, true);
  header.setUint16(32, 1, true);
  header.setUint16(34, 8, true);
  write(36, "data");
  header.setUint32(40, samples.length, true);
  return URL.createObjectURL(new Blob([header, samples], { type: "audio/wav" }));
}

/** A second in which a circle moves, as a file. */
export async function recordCircle(colour: string): Promise<string> {
  const canvas = document.createElement("canvas");
  [canvas.width, canvas.height] = [320, 180];
  const drawing = canvas.getContext("2d");
  const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: "video/webm" });
  const parts: Blob[] = [];
  recorder.addEventListener("dataavailable", ({ data }) => parts.push(data));
  // Listens before stop is called. The last data arrives before this event, so parts is complete
  // afterwards.
  const stopped = new Promise((resolve) => recorder.addEventListener("stop", resolve));
  recorder.start();
  // 25 steps of 40 ms make a second. The centre moves from 40 to 280, so the circle stays inside
  // the 320 pixels.
  for (let at = 0; at < 25; at++) {
    if (drawing) {
      drawing.fillStyle = "#203040";
      drawing.fillRect(0, 0, 320, 180);
      drawing.fillStyle = colour;
      drawing.beginPath();
      drawing.arc(40 + 10 * at, 90, 30, 0, 7);
      drawing.fill();
    }
    await new Promise((resolve) => setTimeout(resolve, 40));
  }
  recorder.stop();
  await stopped;
  return URL.createObjectURL(new Blob(parts, { type: "video/webm" }));
}
