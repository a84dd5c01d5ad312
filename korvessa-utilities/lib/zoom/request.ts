import { textOf } from "korvessa-utilities/common/operation";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { accessToken, dropToken } from "korvessa-utilities/lib/zoom/app-token";

const ROOT = serviceAddress("videoMeetingsApi", "https://api.zoom.us/v2/");
const PATIENCE = 30_000;

export type ZoomResponse = Readonly<{ statusCode: number; content: unknown }>;

/** The video service has refused a request; without a status it has not answered. */
class ZoomError extends Error {
  override readonly name = "ZoomError";

  constructor(
    message: string,
    readonly response: Readonly<{ statusCode?: number; content?: unknown }> = {},
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

const hasStatus = (error: unknown, status: number): boolean =>
  error instanceof ZoomError && error.response.statusCode === status;

/** What the service says of something that is not there, or no longer. */
export const isGone = (error: unknown): boolean => hasStatus(error, 404);

/** What it says of something that cannot be done as things are, such as to end what has not begun. */
export const isPointless = (error: unknown): boolean => hasStatus(error, 400);

const read = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
};

/**
 * Calls the video service; the path stands under the root of its interface. Any other status than 2xx throws, and so
 * does a text: it comes from something that stands in between, and the service has not done what was asked.
 */
export async function requestZoomApi(
  method: string,
  path: string,
  body?: object,
  isRepeat = false,
): Promise<ZoomResponse> {
  const token = await accessToken();
  const what = `${method} ${path.split("?")[0]}`;
  let response: Response;
  let content: unknown;
  try {
    response = await fetch(ROOT + path, {
      method,
      headers: {
        Authorization: `Bearer ${token}`,
        ...(body && { "Content-Type": "application/json" }),
      },
      ...(body && { body: JSON.stringify(body) }),
      signal: AbortSignal.timeout(PATIENCE),
    });
    content = read(await response.text());
  } catch (cause) {
    throw new ZoomError(`The video service has not answered ${what}`, {}, { cause });
  }
  const { status: statusCode, ok } = response;
  if (ok && typeof content === "string" && content.trim())
    throw new ZoomError(`The video service has answered ${what} with no JSON`, { statusCode, content });
  if (ok) return { statusCode, content };
  if (statusCode === 401 && !isRepeat && dropToken(token)) return requestZoomApi(method, path, body, true);
  const reason = textOf(content, "message") ?? "no reason given";
  throw new ZoomError(`The video service has refused ${what}: ${statusCode}, ${reason}`, {
    statusCode,
    content,
  });
}
