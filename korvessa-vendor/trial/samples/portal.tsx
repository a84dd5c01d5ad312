/*
 * Moves an input between two places without losing what was typed into it.
 */
import { useState } from "korvessa-vendor/react";
import { InPortal, OutPortal, createHtmlPortalNode } from "korvessa-vendor/react-reverse-portal";

export default function Moving() {
  // One node for the component's life; the input is drawn into it once, and only the place that
  // shows it changes.
  const [node] = useState(() => createHtmlPortalNode());
  const [isRight, setRight] = useState(false);
  return (
    <>
      <InPortal node={node}>
        <input defaultValue="kept" />
      </InPortal>
      <button type="button" onClick={() => setRight(!isRight)}>
        Move
      </button>
      <div className="left">{!isRight && <OutPortal node={node} />}</div>
      <div className="right">{isRight && <OutPortal node={node} />}</div>
    </>
  );
}
