/** The time layers of a chart; 0 to 5 are their nesting from the outside in. */
export enum PalaceLayerEnum {
  BEN_MING = 0,
  DA_XIAN = 1,
  LIU_NIAN = 2,
  LIU_YUE = 3,
  LIU_RI = 4,
  LIU_SHI = 5,
  XIAO_XIAN = 6,
}
