/*
 * Plays the identity provider in a sign-in, over plain HTTP on this machine. A request to sign in
 * becomes a grant under a random code; the token endpoint trades that code for an access token and
 * a signed identity, and the member endpoint finds the same grant by that token. Codes and access
 * tokens share one map, so a grant moves from one key to the next. The public fields can be set
 * between the steps to bring about wrong claims, a wrong signature or hollow answers. What fails
 * on the way is answered with status 400 and the error as JSON.
 */
import { createHash, generateKeyPairSync, randomUUID } from "node:crypto";
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { Fields } from "korvessa-platform/ejson";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";

type Grant = Readonly<{ request: URLSearchParams; member: Fields }>;

const hash = (text: string): string => createHash("sha256").update(text).digest("base64url");

/**
 * Joins the bytes before decoding them, since a character of several bytes may be split between
 * two chunks.
 */
const bodyOf = async (request: IncomingMessage): Promise<URLSearchParams> => {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(Buffer.from(chunk));
  return new URLSearchParams(Buffer.concat(chunks).toString());
};

/** A sign-in service on this machine that speaks OpenID Connect. Whoever comes is signed in at once, as `member`. */
export class TestProvider {
  readonly clientId = "the event";
  readonly clientSecret = "event: secret";
  member: Fields = {};
  /** What stands in the next identities in the place of what is right. */
  falsified: Fields = {};
  /** Says that somebody else's key has signed. */
  hasForeignKey = false;
  /** Answers every question with a success that says nothing. */
  isBusy = false;
  /** The last request to sign in. */
  asked = new URLSearchParams();
  readonly #key = generateKeyPairSync("rsa", { modulusLength: 2048 });
  readonly #foreignKey = generateKeyPairSync("rsa", { modulusLength: 2048 });
  readonly #grants = new Map<string, Grant>();
  readonly #server = createServer((request, response) => {
    this.#answer(request, response).catch((error: unknown) => {
      response.writeHead(400, { "Content-Type": "application/json" });
      response.end(JSON.stringify({ error: String(error) }));
    });
  });

  static async start(): Promise<TestProvider> {
    const provider = new TestProvider();
    // Port 0 lets the system pick a free port. It is known only after "listening", so `address`
    // must not be read before that.
    provider.#server.listen(0);
    await once(provider.#server, "listening");
    return provider;
  }

  get address(): string {
    const address = this.#server.address();
    return `http://localhost:${typeof address === "object" ? address?.port : ""}`;
  }

  stop(): void {
    this.#server.closeAllConnections();
    this.#server.close();
  }

  /** Signs the member in, and answers what the browser brings back to the event. */
  signIn(request: URLSearchParams): URLSearchParams {
    this.asked = request;
    const code = randomUUID();
    // The grant holds the member of this moment: assigning another one later does not change codes
    // already given out.
    this.#grants.set(code, { request, member: this.member });
    return new URLSearchParams({ code, state: request.get("state") ?? "" });
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname, searchParams } = new URL(request.url ?? "", this.address);
    if (pathname === "/authorize") {
      // The redirect address has to come without a query of its own, because the question mark is
      // added here.
      const location = `${searchParams.get("redirect_uri")}?${this.signIn(searchParams).toString()}`;
      response.writeHead(302, { Location: location }).end();
      return;
    }
    response.setHeader("Content-Type", "application/json");
    // Being busy leaves the redirect above as it is. The form is not read then either, so a code
    // sent meanwhile stays usable.
    response.end(JSON.stringify(this.isBusy ? {} : await this.#tell(pathname, request)));
  }

  async #tell(path: string, request: IncomingMessage): Promise<object> {
    if (path === "/.well-known/openid-configuration") {
      const { address } = this;
      return {
        issuer: address,
        token_endpoint: `${address}/token`,
        jwks_uri: `${address}/keys`,
        userinfo_endpoint: `${address}/member`,
      };
    }
    if (path === "/keys") return { keys: [{ ...this.#key.publicKey.export({ format: "jwk" }), kid: "1" }] };
    if (path === "/token") return this.#exchange(await bodyOf(request), request.headers.authorization);
    const grant = this.#grants.get((request.headers.authorization ?? "").replace("Bearer ", ""));
    if (path === "/member" && grant) return grant.member;
    throw new Error(`Nothing for ${path}`);
  }

  #exchange(form: URLSearchParams, authorization: string | undefined): object {
    // The secret has a colon in it, so both parts must come percent-encoded: %3A survives the
    // split and is decoded after it, while a bare colon would give three parts and a wrong secret.
    const [id, secret] = authorization
      ? Buffer.from(authorization.replace("Basic ", ""), "base64")
          .toString()
          .split(":")
          .map(decodeURIComponent)
      : [form.get("client_id"), form.get("client_secret")];
    if (id !== this.clientId || secret !== this.clientSecret) throw new Error("invalid_client");
    const code = form.get("code") ?? "";
    const grant = this.#grants.get(code);
    // Removed before the checks, so a code works once even if the exchange fails.
    this.#grants.delete(code);
    if (!grant || form.get("redirect_uri") !== grant.request.get("redirect_uri"))
      throw new Error("invalid_grant");
    const challenge = grant.request.get("code_challenge");
    // A request that came without a challenge needs no verifier.
    if (challenge !== null && challenge !== hash(form.get("code_verifier") ?? ""))
      throw new Error("invalid_grant");
    const token = randomUUID();
    this.#grants.set(token, grant);
    return { access_token: token, token_type: "Bearer", id_token: this.#identityOf(grant) };
  }

  #identityOf({ request, member }: Grant): string {
    // Later entries win: the member may replace the standard claims, and `falsified` replaces
    // both. The identity expires 300 seconds from now.
    const claims = {
      iss: this.address,
      aud: this.clientId,
      exp: Math.floor(Date.now() / 1000) + 300,
      nonce: request.get("nonce"),
      ...member,
      ...this.falsified,
    };
    // Both keys sign under the id "1", but only the right one is published. A client therefore
    // finds a key for the foreign signature, and the check itself has to fail.
    const { privateKey } = this.hasForeignKey ? this.#foreignKey : this.#key;
    return jwt.sign(claims, privateKey, { algorithm: "RS256", keyid: "1" });
  }
}
