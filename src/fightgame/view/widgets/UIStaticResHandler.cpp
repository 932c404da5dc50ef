/*
 * Groups the texts below a node by the name of their font and later moves a whole group to another
 * font of that name. OnCreated collects the groups only when the list is empty.
 * ReplaceAllSameFonts takes the matching group out of the list, so a second call for that name
 * changes nothing until the fonts are collected again.
 */
#include "fightgame/view/widgets/UIStaticResHandler.h"

#include <algorithm>

#include "engine/content/Resources.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "fightgame/view/widgets/UIItem.h"

namespace MavoGame {
namespace {

// A text without a font of its own answers with the default one.
Engine::Font* OwnFontOf(const Engine::Text* text) {
  return text && text->GetFont() != Engine::Font::Default() ? text->GetFont() : nullptr;
}

void SwapStaticFont(const UIStaticResHandler::StaFontData& entry, Engine::Font& font) {
  Engine::Font* shipped = nullptr;
  for (Engine::Text* text : std::vector(entry.textList)) {
    if (!OwnFontOf(text)) continue;
    // Remembered before SetFont, since afterwards the text no longer leads to the old font.
    if (!shipped) shipped = text->GetFont();
    text->SetFont(&font);
  }
  // Unloads only after the loop has moved the texts over. The comparison keeps the new font loaded
  // when the first text had it already.
  if (shipped && shipped != &font) Engine::Resources::Unload(shipped);
}

}  // namespace

void UIStaticResHandler::OnCreated() {
  if (m_staticFontList.empty()) EditorCollectAllFonts();
  _inst = this;
}

void UIStaticResHandler::EditorCollectAllFonts() {
  m_staticFontList.clear();
  for (Engine::Text* text : GetNode().GetAllBelow<Engine::Text>(true)) {
    const Engine::Font* font = OwnFontOf(text);
    if (!font) {
      Engine::WarnOfMistake("Font is null at path : " + UIItem::GetHierarchyPath(&text->GetNode(), 0));
      continue;
    }
    auto entry = std::ranges::find(m_staticFontList, font->Name(), &StaFontData::fontName);
    if (entry == m_staticFontList.end()) {
      // Inserting can invalidate iterators, so entry takes the one that insert returns and the
      // line below can use it in both cases.
      entry = m_staticFontList.insert(entry, std::make_shared<StaFontData>(StaFontData{font->Name(), {}}));
    }
    (*entry)->textList.push_back(text);
  }
  Engine::Log::Info(Engine::Format("EditorCollectAllFonts done, all fonts count is : {0}", m_staticFontList.size()));
}

void UIStaticResHandler::ReplaceAllSameFonts(Engine::Font* dynamicFont) {
  if (!dynamicFont) return;
  std::vector<std::shared_ptr<StaFontData>> swapped;
  // Null, nameless and empty entries are dropped too, whatever font is given. The matching ones
  // stay alive through the shared pointers in swapped.
  std::erase_if(m_staticFontList, [&](const std::shared_ptr<StaFontData>& entry) {
    if (!entry || entry->fontName.empty() || entry->textList.empty()) return true;
    if (entry->fontName != dynamicFont->Name()) return false;
    swapped.push_back(entry);
    return true;
  });
  for (const std::shared_ptr<StaFontData>& entry : swapped) SwapStaticFont(*entry, *dynamicFont);
  Engine::Log::Warning("ReplaceAllSameFonts done : " + dynamicFont->Name());
}

}  // namespace MavoGame
