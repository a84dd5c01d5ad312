import type { PageProps } from "korvessa-ui/router/routes";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";

/** Loads a page's code. It is called with the first visit, or ahead of it for the page that the browser opens. */
export type LoadPage = () => Promise<Readonly<{ default: ComponentType<PageProps> }>>;

/**
 * What the renderer shows for each type of page. Three have no type: `layout` stands around all pages but the home
 * page and gets the page as its children, `home` is the page at "/", and `unknown` answers an address without a page.
 */
export type PageTable = Readonly<Partial<Record<SystemPageType | "layout" | "home" | "unknown", LoadPage>>>;
