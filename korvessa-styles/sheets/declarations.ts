const WITHOUT_UNIT = new Set([
  "animationIterationCount",
  "aspectRatio",
  "columnCount",
  "columns",
  "fillOpacity",
  "flex",
  "flexGrow",
  "flexShrink",
  "fontWeight",
  "gridColumn",
  "gridRow",
  "lineClamp",
  "lineHeight",
  "opacity",
  "order",
  "orphans",
  "scale",
  "strokeOpacity",
  "tabSize",
  "WebkitLineClamp",
  "widows",
  "zIndex",
  "zoom",
]);

const names = new Map<string, string>();

function cssName(property: string): string {
  const known = names.get(property);
  if (known) return known;
  const isCustom = property.startsWith("--");
  const name = isCustom ? property : property.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
  names.set(property, name);
  return name;
}

const PLAIN = /^[\w\s#%.,!+-]*$/;
const CLOSED = /\\.|"(?:\\.|[^"\\\n])*"|'(?:\\.|[^'\\\n])*'|url\([^"'()\s]*\)/gs;
const BRACKETS = /\([^()]*\)/g;

/** Whether a value ends where it should. Administrators type values, and one stray bracket would take the whole sheet. */
function isContained(value: string): boolean {
  if (PLAIN.test(value)) return true;
  let rest = value.replace(CLOSED, "");
  for (let last = ""; last !== rest;) {
    last = rest;
    rest = rest.replace(BRACKETS, "");
  }
  return !/[;{}()"'\\]|\/\*/.test(rest);
}

/** One declaration as CSS has it; nothing for a value that says nothing or would reach beyond the declaration. */
export function declarationOf(property: string, value: unknown): string {
  if (typeof value === "number") {
    if (!Number.isFinite(value)) return "";
    const hasUnit = value !== 0 && !WITHOUT_UNIT.has(property) && !property.startsWith("--");
    return `${cssName(property)}:${value}${hasUnit ? "px" : ""};`;
  }
  if (typeof value !== "string" || value === "" || !isContained(value)) return "";
  return `${cssName(property)}:${value};`;
}
