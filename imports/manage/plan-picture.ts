import { readFileSync } from "node:fs";
import { basename } from "node:path";

export type PlanPicture = Readonly<{
  content: Buffer;
  mimetype: string;
  /** In the units in which places are measured on it, from its upper left corner. */
  width: number;
  height: number;
  /** How many pixels a unit has. */
  scale: number;
}>;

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
    return { content, mimetype: "image/jpeg", width, height, scale: 1 };
  }
  return undefined;
}

const ROOT = /<(?:[\w-]+:)?svg\b(?:"[^"]*"|'[^']*'|[^"'>])*>/;
const OWN = /\s(?:width|height|viewBox|data-scale)\s*=\s*(?:"[^"]*"|'[^']*')/g;
const LENGTH = /^([\d.]+)(px|pt|pc|mm|cm|in)?$/;
const PIXELS: Readonly<Record<string, number>> = { pt: 4 / 3, pc: 16, mm: 96 / 25.4, cm: 96 / 2.54, in: 96 };

const attributeOf = (tag: string, name: string): string =>
  new RegExp(`\\s${name}\\s*=\\s*["']([^"']*)`).exec(tag)?.[1]?.trim() ?? "";

/** The size of the page in the numbers that drawing programs show, and the part of the drawing that fills it. */
function pageOf(root: string): Readonly<{ sides: readonly number[]; box: string }> {
  const lengths = ["width", "height"].map((name) => LENGTH.exec(attributeOf(root, name)) ?? []);
  const sides = lengths.map(([, side = 0]) => Number(side));
  const pixels = lengths.map(([, side = 0, unit = ""]) => Number(side) * (PIXELS[unit] ?? 1));
  const box = attributeOf(root, "viewBox") || `0 0 ${pixels.join(" ")}`;
  const drawn = box.split(/[\s,]+/).slice(2);
  return { sides: sides.every(Boolean) ? sides : drawn.map(Number), box };
}

/** Browsers know sizes in whole pixels alone, which are too coarse for a page in inches. */
const ENOUGH = 1000;

/** A drawing is given its size in pixels: else each browser would find its own. */
function readSvg(content: Buffer): PlanPicture | undefined {
  // Each byte becomes one letter, and goes back as it was.
  const text = content.toString("latin1");
  const [root] = ROOT.exec(text.replaceAll(/<!--[^]*?-->/g, "")) ?? [];
  if (!root) return undefined;
  const former = Number(attributeOf(root, "data-scale")) || 1;
  const { sides, box } = pageOf(root);
  const [width = 0, height = 0] = sides.map((side) => side / former);
  const scale = 10 ** Math.max(0, Math.ceil(Math.log10(ENOUGH / Math.max(width, height))));
  const size = `width="${width * scale}" height="${height * scale}" viewBox="${box}" data-scale="${scale}"`;
  const sized = root.replaceAll(OWN, "").replace(/svg\b/, `svg ${size}`);
  const changed = text.replace(root, () => sized);
  return { content: Buffer.from(changed, "latin1"), mimetype: SVG, width, height, scale };
}

function read(content: Buffer): PlanPicture | undefined {
  const start = content.toString("hex", 0, 8);
  if (start.startsWith(JPEG)) return readJpeg(content);
  if (start !== PNG) return readSvg(content);
  const [width, height] = [content.readUInt32BE(16), content.readUInt32BE(20)];
  return { content, mimetype: "image/png", width, height, scale: 1 };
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
