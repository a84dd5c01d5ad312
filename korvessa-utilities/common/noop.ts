import { isServer } from "korvessa-platform/environment";
import { MethodError, VALIDATION_ERROR } from "korvessa-platform/errors";
import { _console } from "korvessa-utilities/common/console";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";

type WriteCallback = (error?: unknown) => void;

/** A write's callback that logs its error; the client needs none. */
export const buildNoopLog = (): WriteCallback | undefined =>
  isServer
    ? (error) => {
        if (error) _console.error(error);
      }
    : undefined;

/** The fields that a schema refused, when that is what the error tells. */
function refusedFields(error: unknown): readonly unknown[] | undefined {
  if (typeof error !== "object" || error === null) return undefined;
  const { error: code, details }: { error?: unknown; details?: unknown } = error;
  return code === VALIDATION_ERROR && Array.isArray(details) ? details : undefined;
}

/** A write's callback that makes the running method fail with it; the client needs none. */
export const buildNoopThrow = (): WriteCallback | undefined =>
  isServer
    ? (error) => {
        if (!error) return;
        _console.error(error);
        const fields = refusedFields(error);
        if (fields) throw new MethodError(INVALID_ERROR, "simple schema error", fields);
        throw error instanceof Error ? error : new Error("The write failed", { cause: error });
      }
    : undefined;
