/*
 * Passes on slate and ties its types to this editor's own nodes.
 */
import type { HistoryEditor } from "korvessa-vendor/slate-history";
import type { ReactEditor } from "korvessa-vendor/slate-react";
import type { BaseEditor } from "slate";
import type { RichElement, TextRun } from "./nodes";

/**
 * Merges into the library's interface, for types only; nothing changes at run time.
 */
declare module "slate" {
  interface CustomTypes {
    /**
     * Expects editors that went through withReact and withHistory.
     */
    Editor: BaseEditor & ReactEditor & HistoryEditor;
    Element: RichElement;
    Text: TextRun;
  }
}

export * from "slate";
