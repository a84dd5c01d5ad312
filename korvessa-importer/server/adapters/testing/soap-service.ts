/*
 * Plays a SOAP service on top of the small HTTP server of startOutsideSystem. A GET is answered
 * with a WSDL built from the table of operations; another request is parsed as an envelope,
 * recorded, and given to the answering function, whose result is wrapped in a response envelope.
 * The WSDL and the responses must agree on the namespace and on the Response and Result names, or
 * a client that has read the one can't decode the other.
 */
import { type Received, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { encode } from "korvessa-vendor/html-entities";
import { XMLParser } from "korvessa-vendor/fast-xml-parser";

/** By each operation, the names of its parameters. */
type Operations = Readonly<Record<string, readonly string[]>>;
type Call = Readonly<{
  operation: string;
  parameters: Readonly<Record<string, string>>;
  /** What stands in the header of the call. */
  header: Readonly<Record<string, Record<string, string>>>;
}>;
/** The text of an operation's result, or its elements, with what the answer's header holds. */
type Result = string | Readonly<{ elements: string; header?: string }>;

const SPACE = "http://outside.example/service";
/**
 * Prefixes are dropped, so Envelope and Body are found whatever prefix the client picks. Values
 * stay texts: a parameter 007 arrives as "007", not as the number 7.
 */
const parser = new XMLParser({ removeNSPrefix: true, parseTagValue: false, htmlEntities: true });

const element = (name: string, fields: readonly string[]): string =>
  `<s:element name="${name}"><s:complexType><s:sequence>${fields
    .map((field) => `<s:element minOccurs="0" name="${field}" type="s:string"/>`)
    .join("")}</s:sequence></s:complexType></s:element>`;

/**
 * For an operation Add this declares the elements Add and AddResponse, the latter with AddResult
 * inside, and the messages AddIn and AddOut. The port type and the binding refer to these by name,
 * so a renaming has to reach each place.
 */
function describe(operations: Operations, address: string): string {
  const names = Object.keys(operations);
  const each = (write: (name: string) => string): string => names.map(write).join("");
  return `<?xml version="1.0"?>
<definitions xmlns="http://schemas.xmlsoap.org/wsdl/" xmlns:soap="http://schemas.xmlsoap.org/wsdl/soap/"
  xmlns:s="http://www.w3.org/2001/XMLSchema" xmlns:tns="${SPACE}" targetNamespace="${SPACE}">
<types><s:schema elementFormDefault="qualified" targetNamespace="${SPACE}">${each(
    (name) => element(name, operations[name] ?? []) + element(`${name}Response`, [`${name}Result`]),
  )}</s:schema></types>${each(
    (name) => `<message name="${name}In"><part name="parameters" element="tns:${name}"/></message>
<message name="${name}Out"><part name="parameters" element="tns:${name}Response"/></message>`,
  )}<portType name="Port">${each(
    (name) =>
      `<operation name="${name}"><input message="tns:${name}In"/><output message="tns:${name}Out"/></operation>`,
  )}</portType><binding name="Binding" type="tns:Port">
<soap:binding transport="http://schemas.xmlsoap.org/soap/http"/>${each(
    (name) => `<operation name="${name}"><soap:operation soapAction="${SPACE}/${name}" style="document"/>
<input><soap:body use="literal"/></input><output><soap:body use="literal"/></output></operation>`,
  )}</binding>
<service name="Service"><port name="Port" binding="tns:Binding"><soap:address location="${address}"/></port></service>
</definitions>`;
}

function readCall({ body }: Received): Call {
  const {
    Body: content,
    Header: header = {},
  }: Readonly<Record<"Body" | "Header", Record<string, Record<string, string>>>> =
    parser.parse(body).Envelope;
  // The first child of the body names the operation; keys with "@" would be attributes. An empty
  // body gives an empty name and no parameters.
  const operation = Object.keys(content).find((name) => !name.startsWith("@")) ?? "";
  return { operation, parameters: content[operation] ?? {}, header };
}

/** An outside system that speaks SOAP. The answering function gives the result of an operation. */
export async function startSoapService(
  operations: Operations,
  answer: (call: Call) => Result,
  name?: string,
) {
  const calls: Call[] = [];
  const system = await startOutsideSystem((request) => {
    // The port is picked only when the server starts to listen, so the address is taken from the
    // Host header of the request.
    if (request.method === "GET") return describe(operations, `http://${request.headers["host"]}/service`);
    const call = readCall(request);
    // Recorded before the answer is worked out, so a call that the function refuses is still
    // listed.
    calls.push(call);
    const { operation } = call;
    const given = answer(call);
    // A plain text is encoded, so a "<" in it stays text. Elements go in as they are and have to
    // be well-formed XML.
    const { elements, header = "" } = typeof given === "string" ? { elements: encode(given) } : given;
    return `<e:Envelope xmlns:e="http://schemas.xmlsoap.org/soap/envelope/"><e:Header>${header}</e:Header><e:Body>
<${operation}Response xmlns="${SPACE}"><${operation}Result>${elements}</${operation}Result></${operation}Response>
</e:Body></e:Envelope>`;
  }, name);
  return { ...system, calls };
}
