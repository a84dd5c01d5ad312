import { createContext } from "korvessa-vendor/react";

/** Whether the administrators' bar stands above the page: what is in it need not be shown again. */
export const AdminBarContext = createContext(false);
