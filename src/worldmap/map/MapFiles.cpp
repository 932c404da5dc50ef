#include "worldmap/map/MVMapUtil.h"

#include "assets/update/Load.h"

std::string MVMapUtil::GetMapDataText(std::string_view path) {
  return Load::ForceLoadFile("static_files", std::string(path) + ".txt");
}
