import type { PageProps } from "korvessa-ui/router/routes";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";

/** Loads a page's code. It is called with the first visit, or ahead of it for the page that the browser opens. */
export type LoadPage = () => Promise<Readonly<{ default: ComponentType<PageProps> }>>;

/** By type of page, the plain screens that still stand. `home` is the page at "/", which has no type. */
export type PageTable = Readonly<Partial<Record<SystemPageType | "home", LoadPage>>>;
