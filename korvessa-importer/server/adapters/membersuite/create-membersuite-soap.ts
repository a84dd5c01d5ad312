/*
 * Opens a SOAP client from the service's own description and gives it a function that builds the
 * signed header. The function runs for each call, because the signature depends on that call's
 * action. The namespace is settled before the function is added, so a client that could not name
 * its header is never handed out.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { openSoap } from "korvessa-importer/server/adapters/common/soap";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { textOf } from "korvessa-utilities/common/operation";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { hmac } from "korvessa-vendor/crypto";
import { encode } from "korvessa-vendor/html-entities";
import type { Client } from "korvessa-vendor/soap";

export type MembersuiteAccess = Readonly<Record<"accessKeyId" | "secretAccessKey" | "associationId", string>>;

/**
 * Serves twice: to look up the namespace in the description and to mark the header's elements.
 */
const PREFIX = "cmh";
const element = (name: string, content: string): string =>
  `<${PREFIX}:${name}>${content}</${PREFIX}:${name}>`;

/** A client whose every call is signed: its action and the association, under the secret. */
export async function createMembersuiteSoap({
  accessKeyId,
  secretAccessKey,
  associationId,
}: MembersuiteAccess): Promise<Client> {
  const client = await openSoap(`${addressOf("membersuite")}/mex`);
  const namespace = serviceAddress(
    "membersuiteMessages",
    textOf(client.wsdl.definitions.xmlns, PREFIX) ?? "",
  );
  if (!namespace)
    throw new ImporterError(
      "No Address",
      `Neither the service nor the setting public.addresses.membersuiteMessages gives a namespace to ${PREFIX}`,
    );
  // The secret is base64 text, and the key is the bytes behind it; signing with the text itself
  // would give another signature.
  const key = Buffer.from(secretAccessKey, "base64");
  client.addSoapHeader((_method: unknown, _location: unknown, soapAction: string) => {
    // The association id is signed as it stands; only the copy in the XML is escaped.
    const signature = hmac("sha1", soapAction + associationId, key, "base64");
    const content =
      element("AccessKeyId", encode(accessKeyId)) +
      element("AssociationId", encode(associationId)) +
      element("Signature", signature);
    return `<${PREFIX}:ConciergeRequestHeader xmlns:${PREFIX}="${encode(namespace)}">${content}</${PREFIX}:ConciergeRequestHeader>`;
  });
  return client;
}
