import { Delayed } from "korvessa-ui/components/shared/delayed";
import type { LoaderConfig } from "korvessa-ui/components/shared/delayed";

type Options = Readonly<{ composerName: string; loaderConfig?: LoaderConfig }>;

/** Makes what a container shows while its data are on the way. */
export const loadingHandler = ({ composerName, loaderConfig = {} }: Options) => {
  const config = { logMessage: `loadingHandler:${composerName}`, ...loaderConfig };
  return () => <Delayed loaderConfig={config} />;
};
