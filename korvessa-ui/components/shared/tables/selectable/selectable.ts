import type { Identity } from "korvessa-ui/components/shared/tables/cells";
import { adds } from "korvessa-ui/util/compose/composer";
import { useState } from "korvessa-vendor/react";

type Rows = readonly Identity[];

type Given = Readonly<{ selectedRows?: Rows | undefined; onRowSelect?: ((rows: Rows) => void) | undefined }>;

/** Lets a list know which of its rows are selected. It begins with those that are so already. */
const selectableTable = () =>
  adds("SelectableTable", ({ selectedRows = [], onRowSelect }: Given) => {
    const [selected, setSelected] = useState(selectedRows);
    return {
      isRowSelected: (row: Identity): boolean => selected.includes(row),
      onRowSelect: (rows: Rows): void => {
        setSelected(rows);
        onRowSelect?.(rows);
      },
    };
  });

export default selectableTable;
