/*
 * Parses a sheet with PostCSS, drops comments and empty rules, then clears the stored whitespace
 * of the nodes before printing the tree again.
 */
import { parse } from "korvessa-vendor/postcss";

const TEXT_OR_BLANKS = /("(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*')|\s+/gs;

/** The same style sheet without comments, empty rules and needless blanks. */
export function compress(css: string): string {
  const root = parse(css);
  root.walkComments((comment) => {
    comment.remove();
  });
  // Comments are gone by now, so a rule that held nothing else counts as empty too.
  root.walkRules((rule) => {
    if (rule.nodes.length === 0) rule.remove();
  });
  root.walk((node) => {
    node.raws.before = "";
    if (node.type === "decl") {
      node.raws.between = ":";
      // Quoted text comes back unchanged through the group; blanks outside quotes leave the group
      // undefined and become one space.
      node.value = node.value.replace(TEXT_OR_BLANKS, (_, text?: string) => text ?? " ");
    } else if (node.type === "rule" || node.type === "atrule") {
      node.raws.between = "";
      node.raws.after = "";
      node.raws.semicolon = false;
    }
  });
  root.raws.after = "";
  return root.toString();
}
