/** What looks the same in every theme. */
const variables = {
  fonts: {
    openSans: "OpenSans, sans-serif",
    oswald: "Oswald, sans-serif",
    bungee: "Bungee, sans-serif",
    maven: "Maven, sans-serif",
    roboto: "Roboto, sans-serif",
    admin: '"OpenSans", "Segoe UI", Tahoma, sans-serif',
  },
  /** Widths of screens and of single elements at which layouts change. */
  mediaSizes: {
    mobileS: "320px",
    mobileX: "350px",
    mobileM: "375px",
    mobileL: "420px",
    mobile: "500px",
    tabletS: "650px",
    tabletM: "768px",
    tabletX: "800px",
    tablet: "1000px",
    laptopM: "1024px",
    laptop: "1440px",
    smallDesktop: "1680px",
    desktop: "1920px",
  },
  colors: {
    black: "#000000",
    white: "#ffffff",
    blue: "#29a0d1",
    orange: "#efa21b",
    green: "#69c200",
    text: "#444444",
    red: "#c32323",
    admin: {
      neutral_700: "#4c6076",
      neutral_300: "#DCE2E8",
      neutral_200: "#EEF1F5",
      neutral_250: "#e5eaf0",
      primary: "#0494CF",
      text: "#4c6076",
    },
  },
  borderRadius: "4px",
  inputTransition: ["background-color", "color", "border-color", "box-shadow", "outline", "color"]
    .map((property) => `.2s ${property} ease`)
    .join(", "),
  /** The nodes of rendered rich text. */
  editor: {
    a: "a",
    b: "b, strong, .bold-node::before",
    i: "i, em, .italic-node::before",
    strike: "strike, .strikethrough-node::before",
    u: "u, .underline-node::before",
    p: ".normal-paragraph-node",
    h1: ".heading1-paragraph-node",
    h2: ".heading2-paragraph-node",
    h3: ".heading3-paragraph-node",
    h4: ".heading4-paragraph-node",
    ol: ".ordered-list-node",
    ul: ".unordered-list-node",
    li: ".list-item-node",
  },
} as const;

/**
 * The values are ready CSS text, not numbers. A sum over a width goes through calc, as in "500px +
 * 1", which gives "501px". inputTransition is joined once at load into a list that starts ".2s
 * background-color ease, .2s color ease". Some editor entries are selector lists such as "b,
 * strong, .bold-node::before", so a prefix put before the text reaches only the first selector.
 * The const assertion makes entries read-only to the type checker but does not freeze the object,
 * which its importers share.
 */
export default variables;
