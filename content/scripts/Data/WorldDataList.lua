-- The chapters of each world, by the world's id. The template Landscape has a picture for each.
WorldDataList = {
    { Name = 920001, Chapters = { 10101, 10102 } },
    { Name = 920002, Chapters = { 10201 } },
}
