/** Ids that the user ticked; one that is 0 stands for all. */
export type Ids = readonly number[];

export interface Selection {
  teacherIds: Ids;
  vehicleIds: Ids;
}
