/*
 * Awaits the mail library on the server alone; importers get `createTransport` and the types, not
 * the whole module.
 */
import type * as Nodemailer from "nodemailer";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Nodemailer = KORVESSA_SIDE === "server" ? await import("nodemailer") : absentOnClient();

export type { SendMailOptions, SentMessageInfo, Transporter } from "nodemailer";
export const { createTransport } = library;
