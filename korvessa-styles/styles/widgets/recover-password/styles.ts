/*
 * Styles the box for recovering a password on top of the shared sign-in box. The container starts
 * from the shared rules and is extended with border colour, alignment and the spacing of the
 * alert. The alert's selector is both passed to signInContainer and used in the extension, so the
 * two must be changed together.
 */
import { extendStyles } from "korvessa-styles/styles/mixins";
import { ownOrTint, signInContainer, signInSection } from "korvessa-styles/styles/shared/sign-in-box";
import type { SignInSheets } from "korvessa-styles/styles/shared/sign-in-box";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Where members ask for a new password, and choose it. */
const recoverPassword = (context: StyleContext, parts: Parts<SignInSheets> = context): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: signInSection(parts),
  container: extendStyles(signInContainer(context, parts, ".sign-in-form-alert"), {
    "& .sign-in-form": {
      borderColor: ownOrTint(parts, "borderColor", 0.15),
      textAlign: parts.settings.alignment,
    },
    "& .sign-in-form-alert": {
      marginTop: 0,
      marginBottom: 10,
      textAlign: "center",
    },
  }),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(recoverPassword);
