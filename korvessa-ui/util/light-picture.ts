const SIDE = 32;

/** How bright the eye takes a colour to be, from 0 to 1. */
const brightnessOf = (red: number, green: number, blue: number): number =>
  (0.299 * red + 0.587 * green + 0.114 * blue) / 255;

/** Whether much of what is drawn, in these pixels of four numbers each, is seen on a dark ground only. */
export function needsDarkGround(pixels: Readonly<ArrayLike<number>>): boolean {
  let [ink, light, dark] = [0, 0, 0];
  for (let at = 0; at < pixels.length; at += 4) {
    const [red = 0, green = 0, blue = 0, opacity = 0] = [0, 1, 2, 3].map((part) => pixels[at + part]);
    const brightness = brightnessOf(red, green, blue);
    ink += opacity;
    if (brightness > 0.85) light += opacity;
    if (brightness < 0.35) dark += opacity;
  }
  // What covers its whole box brings a ground of its own.
  const isCovered = ink > 0.95 * 255 * (pixels.length / 4);
  return !isCovered && light > 0.3 * ink && dark < 0.1 * ink;
}

/** The same of a picture that has been loaded. Those of other hosts keep their pixels to themselves, and count as dark. */
export function isLightPicture(image: HTMLImageElement): boolean {
  const canvas = document.createElement("canvas");
  canvas.width = SIDE;
  canvas.height = SIDE;
  const context = canvas.getContext("2d");
  if (!context || new URL(image.currentSrc || image.src, location.href).origin !== location.origin)
    return false;
  context.drawImage(image, 0, 0, SIDE, SIDE);
  return needsDarkGround(context.getImageData(0, 0, SIDE, SIDE).data);
}
