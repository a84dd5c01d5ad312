import { CentralizedLoading } from "korvessa-ui/components/shared/centralized-loading";
import type { CentralizedLoadingProps } from "korvessa-ui/components/shared/centralized-loading";
import { Loading } from "korvessa-ui/components/shared/loading";
import { useEffect, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

const PATIENCE = 5000;

/** How a loader looks; a centralized one stands in the place of the whole page. */
export type LoaderConfig = CentralizedLoadingProps & Readonly<{ centralized?: boolean }>;

type Props = CentralizedLoadingProps &
  Readonly<{
    delayMs?: number | undefined;
    component?: ComponentType<CentralizedLoadingProps> | undefined;
    loaderConfig?: LoaderConfig;
  }>;

/** Shows that something is loading, but only when it takes long. */
export function Delayed({ delayMs, component: View, loaderConfig = {}, ...rest }: Props) {
  const [wait] = useState(delayMs || PATIENCE);
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), wait);
    return () => clearTimeout(timer);
  }, [wait]);
  if (!isLong) return null;
  if (View) return <View {...rest} />;
  const { centralized, ...config } = loaderConfig;
  return centralized ? <CentralizedLoading {...rest} {...config} /> : <Loading {...rest} {...config} />;
}
