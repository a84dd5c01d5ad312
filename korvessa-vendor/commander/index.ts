/*
 * Loads commander on the server only; the type import is erased and loads nothing.
 */
import type * as Commander from "commander";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Commander = KORVESSA_SIDE === "server" ? await import("commander") : absentOnClient();

export type { Command as CommandType } from "commander";
/**
 * `Command` is only a value here; its type leaves as `CommandType`.
 */
export const { Argument, Command, InvalidArgumentError, Option } = library;
