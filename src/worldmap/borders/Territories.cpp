/*
 * Keeps the blocks and colours of territories and turns them into borders to draw. Apply is the
 * way in: Store merges an update into the tables and tells whether blocks changed, then Draw
 * traces the outline afresh and makes one shape for each loop it keeps.
 */
#include "worldmap/borders/Territories.h"

#include "engine/device/Log.h"

namespace WorldMap {

std::optional<BorderDrawing> Territories::Apply(const TerritoryUpdate& update, BorderLook look) {
  if (update.overviewWidth) return Draw(update.place, {.width = *update.overviewWidth});
  // Store has to stand first: behind isBaseView, the short circuit would skip it and lose the
  // update.
  if (Store(update) || look.isBaseView) return Draw(update.place, look);
  return std::nullopt;
}

bool Territories::Store(const TerritoryUpdate& update) {
  bool hasChanged = update.replacesAll;
  if (update.replacesAll) {
    m_blocks.Clear();
    _colorDict.Clear();
  }
  // Removals come before areas, so a block named in both ends up stored.
  for (const Engine::IntVector2 block : update.removed) hasChanged |= m_blocks.Remove(block.x, block.y);
  // Logs only on crossing the limit: with 100 expected, going from 98 to 103 logs, from 103 to 105
  // does not.
  const bool wasWithinSize = m_blocks.Count() <= m_expectedBlocks;
  for (const TerritoryUpdate::Area& area : update.areas) {
    hasChanged |= m_blocks.SetArea(area.x, area.y, area.size, area.value);
  }
  if (wasWithinSize && m_blocks.Count() > m_expectedBlocks) {
    Engine::Log::Error("-------- Item not full, check the item size");
  }
  for (const auto& [alliance, colour] : update.colours) _colorDict.Set(alliance, colour);
  return hasChanged;
}

BorderDrawing Territories::Draw(ServerMapPlace place, BorderLook look) const {
  const Outline outline(m_blocks);
  BorderDrawing drawing{look.isBaseView, {}};
  for (const Outline::Loop& loop : outline.loops) {
    const BlockValue& owner = *m_blocks.Find(loop.block);
    const std::string* own = owner.displayType == DisplayType::Invalid ? nullptr : _colorDict.Find(owner.Aid);
    const std::string colour = own ? *own : DefaultColor;
    if (look.isBaseView) {
      drawing.loops.push_back({BorderPoints(outline.CornersOf(loop), place), colour, owner.displayType});
    } else if (owner.Aid != 0 && owner.displayType != DisplayType::Constructing) {
      drawing.loops.push_back({BorderBand(outline.CornersOf(loop), place, look.width), colour, owner.displayType});
    }
  }
  return drawing;
}

}  // namespace WorldMap
