import { randomId } from "korvessa-platform/random";
import { onPage } from "korvessa-platform/web/page";
import { route } from "korvessa-platform/web/routes";

const PATH = "/development/build";

/** While developing: each page asks which build runs, and loads itself anew when another one answers. */
export function reloadPages(): void {
  const build = randomId();
  route("GET", PATH, (_request, response) => {
    response.writeHead(200, { "Content-Type": "text/event-stream", "Cache-Control": "no-store" });
    response.end(`retry: 500\ndata: ${build}\n\n`);
  });
  onPage(({ appendToHead }) =>
    appendToHead(
      `<script>new EventSource("${PATH}").onmessage = ({ data }) => { if (data !== "${build}") location.reload(); };</script>`,
    ),
  );
}
