import { grantedToken } from "korvessa-importer/server/adapters/common/kept-token";
import { callSoap, openSoap } from "korvessa-importer/server/adapters/common/soap";
import { memberOf } from "korvessa-utilities/common/operation";
import { encode } from "korvessa-vendor/html-entities";
import type { Client } from "korvessa-vendor/soap";

export type SoapAccess = Readonly<Record<"baseURL" | "username" | "password", string>>;

/**
 * A client of a service that answers a sign-in with a token in its header, and wants it back in the header of every
 * further call.
 */
export async function signInToSoap(
  { baseURL, username, password }: SoapAccess,
  writeHeader: (token: string, namespace: string) => string,
): Promise<Client> {
  const client = await openSoap(baseURL);
  const { header } = await callSoap(client, "Authenticate", { userName: username, password });
  const token = grantedToken(memberOf(header, "AuthorizationToken"), "Token");
  const namespace = client.wsdl.definitions.$targetNamespace ?? "";
  client.addSoapHeader(writeHeader(encode(token), encode(namespace)));
  return client;
}
