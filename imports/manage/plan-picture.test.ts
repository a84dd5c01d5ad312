/*
 * Checks how readPicture finds sizes and rewrites drawings, and what describeFlaws reports, with
 * tiny files made here. Each case goes through write and is read back from disk, as a real plan
 * would be.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { describeFlaws, readPicture } from "imports/manage/plan-picture";
import { testFolder } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

const folder = testFolder();

/**
 * Every call overwrites the same file, so read one picture before writing the next. The name has
 * no extension: the format must be told from the content.
 */
function write(content: string | Buffer): string {
  const file = join(folder, "plan");
  writeFileSync(file, content);
  return file;
}

/**
 * Node stops decoding hex at the first character that is no hex digit, so the spaces must go
 * first.
 */
const hex = (text: string): Buffer => Buffer.from(text.replaceAll(" ", ""), "hex");

/**
 * The height comes before the width: 0258 is 600 and 0320 is 800.
 */
const FRAME = "ffc0 0011 08 0258 0320 03 011100 021101 031101";
/**
 * The entry 0112 holds 6, which is above 4, so isTurned swaps 800 by 600 into 600 by 800.
 */
const NOTES = "4578 6966 0000 4d4d 002a 0000 0008 0001 0112 0003 00000001 0006 0000 00000000";

test.each([
  ["PNG", hex("89504e470d0a1a0a 0000000d 49484452 00001f40 00001770"), 8000, 6000],
  ["JPEG", hex(`ffd8 ffe0 0004 0000 ${FRAME}`), 800, 600],
  ["JPEG from a camera that was held upright", hex(`ffd8 ffe1 0022 ${NOTES} ${FRAME}`), 600, 800],
  ["drawing in millimetres", '<svg width="297mm" height="210mm" viewBox="0 0 297 210"/>', 297, 210],
  [
    "drawing in pixels",
    "<!-- <svg width='1'> --><svg stroke-width='3' width='640px' height='480'>",
    640,
    480,
  ],
] as const)("a %s says how large it is", (_what, content, width, height) => {
  expect(readPicture(write(content))).toMatchObject({ width, height });
});

// For 11 by 8.5 inches, 1000 / 11 is about 91, which rounds up to the scale 100: hence 1100 by
// 850.
test.each([
  [
    'width="11in" height="8.5in" viewBox="0 0 792 612"',
    'width="1100" height="850" viewBox="0 0 792 612"',
    11,
  ],
  ['width="20" height="2in"', 'width="2000" height="200" viewBox="0 0 20 192"', 20],
  ['width="100%" viewBox="0,0,1600,900"', 'width="1600" height="900" viewBox="0,0,1600,900"', 1600],
])("browsers get a drawing with %s in whole pixels", (given, sized, width) => {
  const picture = readPicture(write(`<svg ${given}>é</svg>`));
  expect(picture.width).toBe(width);
  expect(picture.content.toString()).toBe(`<svg ${sized} data-scale="${picture.scale}">é</svg>`);
  // Reading the result again changes nothing, since data-scale divides 1100 back to 11.
  expect(readPicture(write(picture.content))).toEqual(picture);
});

test("what is no plan is refused, and what phones or pages cannot show is told", () => {
  expect(() => readPicture(write("Place,X,Y"))).toThrow("name an SVG, PNG or JPEG file");
  expect(() => readPicture(write('<svg width="100%"/>'))).toThrow("does not say how large it is");
  const drawing = (image: string) =>
    describeFlaws(readPicture(write(`<svg viewBox="0 0 9 9"><image x="1" xlink:href="${image}"/></svg>`)));
  expect(drawing("data:image/png;base64,AAAA")).toEqual([]);
  expect(drawing("../hall.png")).toEqual([expect.stringContaining('another file, "hall.png"')]);
  // Just above the limit of 2,000,000 bytes; embedded data is not reported as another file.
  expect(drawing(`data:,${"A".repeat(2_100_000)}`)).toEqual([expect.stringContaining("With 2.1 MB")]);
});
