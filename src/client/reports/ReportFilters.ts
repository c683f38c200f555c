/** What the lists of the reports are narrowed down to. A print holds all rows that they leave. */
export interface ReportFilters {
  /** A status of "all" is none. */
  exp: { status: string; search?: string; categoryId?: string };
  inv: {
    mode: 'stock' | 'expiry';
    search?: string;
    /** "all", "low" or "out". */
    status: string;
    /** How far lots near their expiry are listed. */
    days: number;
  };
  /** A bucket of "all" is none. */
  aging: { search?: string; bucket: string };
  cust: { search?: string };
  /** A type "manual" stands for discounts without one. */
  disc: { search?: string; typeId?: string; source?: string };
}
