import { recordOf } from "korvessa-collections/models/record";
import { type Metric as MetricFields, MetricSchema } from "korvessa-schema/models/metric";

type Item = NonNullable<MetricFields["filteredData"]>[number];
type Scoped = NonNullable<MetricFields["scopedData"]>[number];

/** The scope's figures instead of those of the whole community, and of them those of one item. */
type Choice = Readonly<{
  scope?: string | null | undefined;
  filter?: ((item: Item) => boolean) | null | undefined;
}>;

const rounded = (value: number | null | undefined): number => Math.round(value || 0);

/** A figure about a community, with the figures of single things and the same for each of its scopes. */
export class Metric extends recordOf(MetricSchema) {
  getScopes(): (string | undefined)[] {
    return (this.scopedData ?? []).map(({ scope }) => scope);
  }

  #scoped(scope: string): Scoped | undefined {
    return this.scopedData?.find((entry) => entry.scope === scope);
  }

  /** Always a whole number: 0 where nothing is known. */
  getValue({ scope, filter }: Choice): number {
    if (scope && this.scopedData) {
      const entry = this.#scoped(scope);
      return rounded((entry?.filteredData && filter ? entry.filteredData.find(filter) : entry)?.value);
    }
    if (!scope && this.filteredData && filter) return rounded(this.filteredData.find(filter)?.value);
    return scope || filter ? 0 : rounded(this.value);
  }

  /** What is known of one item besides its figure. */
  getInfo({ scope, filter }: Choice): Item["info"] | null {
    if (scope && this.scopedData) {
      const entry = this.#scoped(scope);
      return entry ? filter && entry.filteredData?.find(filter)?.info : null;
    }
    return !scope && this.filteredData && filter ? this.filteredData.find(filter)?.info : null;
  }

  /** The items of all scopes, named as the given scope knows them. */
  getItems({ scope }: Pick<Choice, "scope"> = {}): Readonly<{
    key: unknown;
    name: unknown;
    isVideo: unknown;
  }>[] {
    return (this.scopedData ?? []).flatMap(({ filteredData = [] }) =>
      filteredData.map(({ key }) => {
        const info = this.getInfo({ scope, filter: (item) => item.key === key });
        return { key, name: info?.["fileName"], isVideo: info?.["isVideo"] };
      }),
    );
  }

  getFilteredDataWithScope({ scope }: Pick<Choice, "scope"> = {}):
    | readonly (Item & Readonly<{ scope?: string }>)[]
    | undefined {
    if (!scope) return this.filteredData;
    return this.#scoped(scope)?.filteredData?.map((item) => ({ ...item, scope }));
  }
}
