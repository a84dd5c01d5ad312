/*
 * Loads the SOAP library on the server and passes on its client factory and security classes.
 */
import type * as Soap from "soap";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Soap = KORVESSA_SIDE === "server" ? await import("soap") : absentOnClient();

export type Client = Soap.Client;
/**
 * In the browser each of these is undefined.
 */
export const {
  BasicAuthSecurity,
  BearerSecurity,
  ClientSSLSecurity,
  NTLMSecurity,
  WSSecurity,
  WSSecurityCert,
  createClientAsync,
} = library;
