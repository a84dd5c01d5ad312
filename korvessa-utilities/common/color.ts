import { darken, getLuminance, lighten, parseToRgb, rgb } from "korvessa-vendor/polished";

// All of these fail on a text that is no colour.

/** Whether dark text is easier to read on the colour than light text. */
export const isLight = (color: string): boolean => getLuminance(color) > 0.179;

export const isDark = (color: string): boolean => !isLight(color);

type TextColors = Readonly<{ darkColor?: string; lightColor?: string }>;

/** The colour of a text that stands on the given one. */
export const getContrast = (
  color: string,
  { darkColor = "#000000", lightColor = "#ffffff" }: TextColors = {},
): string => (isLight(color) ? darkColor : lightColor);

/** How well two colours can be told apart: from 1 to 21. Texts need 4.5. */
function contrastBetween(one: string, other: string): number {
  const [low = 0, high = 0] = [getLuminance(one), getLuminance(other)].sort((a, b) => a - b);
  return (high + 0.05) / (low + 0.05);
}

const STEP = 0.02;

/** The brightest colour on which people expect white letters, though black ones would count as easier to read. */
const MEDIUM = 0.25;

/** The colours of a chip: its own, a trace darker where white letters would just not be readable on it, and the text's. */
export function chipColors(color: string): Readonly<{ ground: string; text: string }> {
  if (getLuminance(color) > MEDIUM) return { ground: color, text: "#000000" };
  let ground = color;
  for (let amount = STEP; contrastBetween(ground, "#ffffff") < 4.5; amount += STEP)
    ground = darken(amount, color);
  return { ground, text: "#ffffff" };
}

/** Texts need 4.5. They also stand on boxes that are a little darker or lighter than the page. */
const READABLE = 5.2;

/** The colour itself where it can be read as a text on the ground, else the nearest shade of it that can. */
export function readableShade(color: string, ground: string): string {
  const change = isLight(ground) ? darken : lighten;
  if (contrastBetween(color, ground) >= READABLE) return color;
  for (let amount = STEP; amount < 1; amount += STEP) {
    const shade = change(amount, color);
    if (contrastBetween(shade, ground) >= READABLE) return shade;
  }
  return getContrast(ground);
}

/** Letters that are closer to their ground than that are hardly seen. */
const VISIBLE = 2;

/** The colour itself where it is seen on the ground, though it may be hard to read there, else a shade that can be read. */
export const visibleShade = (color: string, ground: string): string =>
  contrastBetween(color, ground) >= VISIBLE ? color : readableShade(color, ground);

/** Orange letters are still seen on white. Dark ones need more on a dark ground. */
const SEEN = { onLight: 1.9, onDark: 3 };

/** Whether a text can be read whose colour may have been chosen for another ground. */
export const isSeenOn = (ground: string, color: string): boolean =>
  contrastBetween(color, ground) >= (isLight(ground) ? SEEN.onLight : SEEN.onDark);

/** The colour that is seen when one colour, with its alpha, lies over another. */
export function getCombiningColor(foreground: string, background: string): string {
  const { alpha: above = 1, ...front } = parseToRgb(foreground);
  const { alpha: below = 1, ...back } = parseToRgb(background);
  const showing = below * (1 - above);
  const combine = (one: number, other: number): number =>
    Math.trunc((one * above + other * showing) / (above + showing));
  const combined = {
    red: combine(front.red, back.red),
    green: combine(front.green, back.green),
    blue: combine(front.blue, back.blue),
  };
  return Object.values(combined).every(Number.isFinite) ? rgb(combined) : foreground;
}
