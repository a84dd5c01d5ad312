import { readFileSync } from "node:fs";
import { basename } from "node:path";

/** A picture as places are measured on it: from its upper left corner, in its pixels. */
export type PlanPicture = Readonly<{ content: Buffer; mimetype: string; width: number; height: number }>;

const PNG = "89504e470d0a1a0a";
const JPEG = "ffd8ff";
const SVG = "image/svg+xml";

const ORIENTATION = 0x0112;

/** Whether browsers turn a photo by a quarter, since its camera was held so. */
function isTurned(notes: Buffer): boolean {
  const isLittle = notes.toString("latin1", 0, 2) === "II";
  const short = (at: number): number => (isLittle ? notes.readUInt16LE(at) : notes.readUInt16BE(at));
  const first = isLittle ? notes.readUInt32LE(4) : notes.readUInt32BE(4);
  for (let entry = first + 2; entry + 12 <= notes.length; entry += 12)
    if (short(entry) === ORIENTATION) return short(entry + 8) > 4;
  return false;
}

/** The file is a row of segments: one holds what the camera has noted, a later one the size. */
function readJpeg(content: Buffer): PlanPicture | undefined {
  let hasTurned = false;
  for (let at = 2; at + 9 < content.length; at += 2 + content.readUInt16BE(at + 2)) {
    const kind = content.readUInt8(at + 1);
    if (kind === 0xe1 && content.toString("latin1", at + 4, at + 8) === "Exif")
      hasTurned = isTurned(content.subarray(at + 10, at + 2 + content.readUInt16BE(at + 2)));
    if (kind < 0xc0 || kind > 0xcf || [0xc4, 0xc8, 0xcc].includes(kind)) continue;
    const sides = [content.readUInt16BE(at + 7), content.readUInt16BE(at + 5)];
    const [width = 0, height = 0] = hasTurned ? sides.toReversed() : sides;
    return { content, mimetype: "image/jpeg", width, height };
  }
  return undefined;
}

const ROOT = /<(?:[\w-]+:)?svg\b(?:"[^"]*"|'[^']*'|[^"'>])*>/;
const SIDES = /\s(?:width|height)\s*=\s*(?:"[^"]*"|'[^']*')/g;

const attributeOf = (tag: string, name: string): string =>
  new RegExp(`\\s${name}\\s*=\\s*["']([^"']*)`).exec(tag)?.[1]?.trim() ?? "";

/**
 * Drawing programs count in the units of the drawing, however large it is on paper. It is given as many pixels: else
 * each browser would find its own size for it.
 */
function readSvg(content: Buffer): PlanPicture | undefined {
  // Each byte becomes one letter, and goes back as it was.
  const text = content.toString("latin1");
  const [root] = ROOT.exec(text.replaceAll(/<!--[^]*?-->/g, "")) ?? [];
  if (!root) return undefined;
  const box = attributeOf(root, "viewBox").split(/[\s,]+/);
  const sides = box.length === 4 ? box.slice(2) : ["width", "height"].map((name) => attributeOf(root, name));
  const [width = 0, height = 0] = sides.map((side) => Number(side.replace(/px$/, "")));
  const sized = root.replaceAll(SIDES, "").replace(/svg\b/, `svg width="${width}" height="${height}"`);
  return {
    content: Buffer.from(
      text.replace(root, () => sized),
      "latin1",
    ),
    mimetype: SVG,
    width,
    height,
  };
}

function read(content: Buffer): PlanPicture | undefined {
  const start = content.toString("hex", 0, 8);
  if (start.startsWith(JPEG)) return readJpeg(content);
  if (start !== PNG) return readSvg(content);
  const [width, height] = [content.readUInt32BE(16), content.readUInt32BE(20)];
  return { content, mimetype: "image/png", width, height };
}

/** Fails when a file is no plan that browsers show, or does not say how large it is. */
export function readPicture(file: string): PlanPicture {
  const picture = read(readFileSync(file));
  if (!picture) throw new Error(`"${basename(file)}" is no plan: name an SVG, PNG or JPEG file`);
  if (picture.width > 0 && picture.height > 0) return picture;
  throw new Error(`"${basename(file)}" does not say how large it is: save it with the size of its page`);
}

/** Pictures in a drawing that are other files: pages show none of them. */
const LINKED = /<(?:[\w-]+:)?image\b[^>]*?\s(?:xlink:)?href\s*=\s*["'](?!data:|#)([^"']+)/;

const MEGABYTE = 1_000_000;
const MOST_BYTES = 2 * MEGABYTE;
const MOST_PIXELS = 16_000_000;

/** What readers will not see as well as the one who has the file. */
export function describeFlaws({ content, mimetype, width, height }: PlanPicture): readonly string[] {
  const isDrawing = mimetype === SVG;
  const [, linked] = (isDrawing && LINKED.exec(content.toString("latin1"))) || [];
  const isLarge = content.length > MOST_BYTES || (!isDrawing && width * height > MOST_PIXELS);
  const size = `${isDrawing ? "" : `${width} × ${height} pixels and `}${(content.length / MEGABYTE).toFixed(1)} MB`;
  return [
    ...(linked
      ? [
          `The drawing shows another file, "${basename(linked)}", which pages leave out: embed it in the drawing.`,
        ]
      : []),
    ...(isLarge
      ? [
          `With ${size} it is too large for a phone in a full hall. ${isDrawing ? "Make the pictures in it smaller." : "Save it 4000 pixels wide and bring it again, without --places: they move along."}`,
        ]
      : []),
  ];
}
