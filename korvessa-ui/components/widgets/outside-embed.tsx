import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { _console } from "korvessa-utilities/common/console";
import { useEffect, useEffectEvent, useRef, useState } from "korvessa-vendor/react";

type NoticeProps = Readonly<{
  /** Whose content it is, as in "Instagram". */
  service: string;
  address: string;
}>;

/** Stands in the place of what an outside service does not show. */
export const EmbedFailure = ({ service, address }: NoticeProps) => (
  <div className="is-empty" role="status">
    <Icon name="is-empty_icon far fa-unlink" />
    <h3 className="is-empty_heading">{service} does not answer</h3>
    <p className="is-empty_text">
      Perhaps your browser keeps its content out.{" "}
      <AppLink to={address} openInNewTab>
        Open it at {service}
      </AppLink>
    </p>
  </div>
);

type Props = NoticeProps &
  Readonly<{
    /** Draws the content into the element. */
    open: (element: HTMLElement) => Promise<void>;
  }>;

/** Content that an outside service draws. Where it cannot, its readers are told where to find it. */
export function OutsideEmbed({ service, address, open }: Props) {
  const element = useRef<HTMLDivElement>(null);
  const [state, setState] = useState<"coming" | "failed" | "shown">("coming");
  const draw = useEffectEvent(async () => {
    if (element.current) await open(element.current);
  });
  useEffect(() => {
    let isLeft = false;
    setState("coming");
    draw().then(
      () => !isLeft && setState("shown"),
      (error: unknown) => {
        _console.warn(`The content of ${service} could not be shown:`, error);
        if (!isLeft) setState("failed");
      },
    );
    return () => void (isLeft = true);
  }, [address, service]);
  return (
    <>
      {state === "coming" && <Loading />}
      {state === "failed" && <EmbedFailure service={service} address={address} />}
      <div ref={element} hidden={state === "failed"} />
    </>
  );
}
