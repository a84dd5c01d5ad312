/*
 * Lays the sign-in look over the shared sign-in box. Settings and any ready-made button come from
 * `parts`, which is the context itself unless a caller hands in others. `extendStyles` then adds
 * centred text, spacing and border colours for the form, title and callouts to the shared
 * container.
 */
import { extendStyles, maxWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { ownOrTint, signInContainer, signInSection } from "korvessa-styles/styles/shared/sign-in-box";
import type { SignInSheets } from "korvessa-styles/styles/shared/sign-in-box";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

/** Where members sign in and out. */
function signIn(context: StyleContext, parts: Parts<SignInSheets> = context): SheetDefinition {
  // Resolved once and passed on, so that the container and signInButton work from the same button,
  // whether it was handed in or built here.
  const button = parts.button ?? standardButton(context);
  return {
    "@global": {},
    section: signInSection(parts),
    container: extendStyles(signInContainer(context, { ...parts, button }, ".sign-in-callout"), {
      "& .sign-in-form, & .sign-in-title, & .sign-in-callout": {
        borderColor: ownOrTint(parts, "borderColor", 0.15),
      },
      "& .sign-in-form": { textAlign: "center" },
      "& .sign-in-title": maxWidth(variables.mediaSizes.mobile, { marginTop: 10 }),
      "& .sign-in-callout": { margin: "30px auto 0", padding: 20, textAlign: "center" },
      "& .sign-in-callout + .sign-in-callout": { marginTop: 10 },
    }),
    signInButton: { extend: button.button },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(signIn);
