// Says how the kit's components look, without loading them.

export type KitLook = Readonly<{
  isDark: boolean;
  ground: string;
  /** The ground of dialogs, menus and notices. */
  raised: string;
  /** The ground of what is filled in, the line around it, and the text that is no answer yet. */
  field: string;
  line: string;
  /** A line between things. */
  rule: string;
  placeholder: string;
  ink: string;
  accent: string;
  onAccent: string;
  link: string;
  danger: string;
  font: string;
  /** In pixels, as those below are. */
  fontSize: number;
  radius: number;
  /** Of the large controls, of which forms are made. */
  controlHeight: number;
  /** What is written into them. */
  controlFontSize: number;
}>;

type Dress = (look: KitLook) => void;

let current: KitLook | undefined;
let dress: Dress | undefined;

let tellKnown = (): void => {};

/** Settles when the look is known: what the kit draws outside of the page's tree keeps the one with which it began. */
export const kitLookKnown = new Promise<void>((resolve) => {
  tellKnown = resolve;
});

/** Whatever the kit draws from now on looks like this, also when the kit comes later. */
export function setKitLook(look: KitLook): void {
  current = look;
  dress?.(look);
  tellKnown();
}

/** The kit brings it with its first component, and is dressed before that is drawn. */
export function provideDress(given: Dress): void {
  dress = given;
  if (current) dress(current);
}
