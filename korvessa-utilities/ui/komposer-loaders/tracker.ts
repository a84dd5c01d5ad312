import { autorun, nonreactive } from "korvessa-platform/reactivity/computation";

type Container = Readonly<{ _unmounted?: boolean }> | null | undefined;

/** Reads reactive sources and delivers the data made of them. What it answers is called at the end, if it can be. */
export type ReactiveMapper<Props, Data, Environment = unknown> = (
  this: Container,
  props: Props,
  onData: (error: unknown, data?: Data) => void,
  environment: Environment,
) => unknown;

/** Runs a mapper for a container, again whenever something that it has read changes. Answers what ends it. */
export function tracker<Props, Data, Environment = unknown>(
  reactiveMapper: ReactiveMapper<Props, Data, Environment>,
) {
  return (
    props: Props,
    onData: (error: unknown, data?: Data) => void,
    environment: Environment,
    container?: Container,
  ): (() => void) => {
    if (typeof reactiveMapper !== "function") throw new Error("reactiveMapper must be a function");
    let cleanUp: unknown;
    const computation = nonreactive(() =>
      autorun(() => {
        if (!container?._unmounted) cleanUp = reactiveMapper.call(container, props, onData, environment);
      }),
    );
    return () => {
      if (typeof cleanUp === "function") cleanUp();
      computation.stop();
    };
  };
}
