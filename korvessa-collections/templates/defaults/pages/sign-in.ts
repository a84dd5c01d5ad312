/*
 * Defines the pages for signing in and out, signing up, registering and recovering a password.
 * Content is wrapped by systemPage, and each page then names a layoutType of its own. That
 * attribute is not kept with the page: storePage takes it off the built document and uses it to
 * give the page a layout.
 */
import { TextHeading } from "korvessa-collections/obj-factories/widget-configs/defaults/content";
import { RecoverPassword as RecoverPasswordWidget } from "korvessa-collections/obj-factories/widget-configs/defaults/plain";
import {
  Registration as RegistrationWidget,
  SignIn,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import { contentOf, inStyle, named } from "korvessa-collections/templates/defaults/pages/content";
import {
  type ContentByTheme,
  inAllThemes,
} from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import { systemPage } from "korvessa-collections/templates/defaults/pages/page-template";
import { type SystemPageType, TYPES } from "korvessa-utilities/constants/system-pages";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/** Whoever is not signed in yet has no use for a foot full of links. */
const plainPage = (type: SystemPageType, name: string, content: Factory | ContentByTheme): Factory =>
  systemPage(type, name, content).attr("layoutType", WIDGETS.LIST_LAYOUT);

/**
 * One content serves three pages, so a change here shows on Login, Logout and SignUp alike; after
 * signing out, people see the sign-in widget again.
 */
const signIn = contentOf(SignIn);

export const Login = plainPage(TYPES.LOGIN, "Login", inAllThemes(signIn));
export const Logout = plainPage(TYPES.LOGOUT, "Logout", inAllThemes(signIn));
export const SignUp = plainPage(TYPES.SIGN_UP, "Sign Up", signIn);
export const RecoverPassword = plainPage(
  TYPES.RECOVER_PASSWORD,
  "Recover Password",
  inAllThemes(contentOf(RecoverPasswordWidget)),
);

const heading = named(
  "Heading",
  inStyle(TextHeading, { paddingTop: "25px", paddingRight: "0", paddingBottom: "10px", paddingLeft: "0" }),
).attr("value", "Claim your account");

/**
 * Made with systemPage directly because it takes the layout with content only, not the one that
 * plainPage sets. The heading is passed first, ahead of the form.
 */
export const Registration = systemPage(
  TYPES.REGISTRATION,
  "Registration",
  inAllThemes(contentOf(heading, RegistrationWidget)),
).attr("layoutType", WIDGETS.CONTENT_ONLY_LAYOUT);
