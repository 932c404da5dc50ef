/*
 * Reads the frames of an emoji atlas and finds them again by name or by their place in a text.
 * Loading fills only the frame list; the name table and the trie are derived from it on first use.
 * SearchFrame walks the trie, whose paths are the UTF-16 units that UnicodeToUTF16PairList makes
 * from each frame's name. Changing the list drops the name table, while the trie is renewed by
 * BuildUnicodeTree.
 */
#include "ui/widgets/text/AtlasIndexAsset.h"

#include <charconv>

#include "base/runtime/GameMistakes.h"
#include "engine/content/Description.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

namespace {

ImageFrame ReadImageFrame(const Engine::DescriptionLine& line) {
  const float left = line.Number(2), bottom = line.Number(3), right = line.Number(4), top = line.Number(5);
  // The file gives left, bottom, right, top, and the corners run clockwise from the top left:
  // "0.25 0 0.5 1" becomes (0.25, 1), (0.5, 1), (0.5, 0), (0.25, 0).
  ImageFrame frame{std::string(line.Word(1)), {{{left, top}, {right, top}, {right, bottom}, {left, bottom}}}, {}};
  if (line.Word(6) == "offset") frame.offset = {line.Number(7), line.Number(8), line.Number(9), line.Number(10)};
  return frame;
}

}  // namespace

UnicodeImageTree* UnicodeImageTree::operator[](char16_t unit) const {
  const auto child = branch.find(unit);
  return child == branch.end() ? nullptr : child->second.get();
}

UnicodeImageTree& UnicodeImageTree::Add(char16_t unit, std::shared_ptr<const ImageFrame> childFrame) {
  std::unique_ptr<UnicodeImageTree>& child = branch[unit];
  if (!child) child = std::make_unique<UnicodeImageTree>();
  child->frame = std::move(childFrame);
  return *child;
}

Engine::Asset* AtlasIndexAsset::Load(Engine::AssetFile file) {
  std::vector<std::shared_ptr<const ImageFrame>> frames;
  // The frames are gathered in a local list, so a bad line throws before an asset exists.
  Engine::ReadDescription(file, [&](const Engine::DescriptionLine& line) {
    if (line.Word(0) != "frame") {
      throw Engine::FormatError("an emoji index has no \"" + std::string(line.Word(0)) + "\"");
    }
    frames.push_back(std::make_shared<ImageFrame>(ReadImageFrame(line)));
  });
  auto* index = Engine::New<AtlasIndexAsset>();
  index->m_imageList = std::move(frames);
  return index;
}

// The original must be an AtlasIndexAsset, as the cast is unchecked. The frames are shared, not
// copied.
void AtlasIndexAsset::TakeContent(const Asset& original) {
  m_imageList = static_cast<const AtlasIndexAsset&>(original).m_imageList;
}

std::optional<ImageTreeSearchResult> AtlasIndexAsset::SearchFrame(std::u16string_view text, int32_t start) {
  if (!m_unicodeTree) BuildUnicodeTree();
  for (size_t first = std::max(start, 0); first < text.size(); ++first) {
    // A unit that begins no emoji is skipped with one bit test.
    if (!m_firstUnits[text[first]]) continue;
    ImageTreeSearchResult match{nullptr, static_cast<int32_t>(first), 0};
    const UnicodeImageTree* node = m_unicodeTree.get();
    // The walk goes on past a match, so a longer emoji overwrites a shorter one. In "A" followed
    // by D83D DE00, the frame 1f600 gives index 1 and len 2.
    for (size_t unit = first; unit < text.size() && (node = (*node)[text[unit]]); ++unit) {
      if (!node->frame) continue;
      match.frame = node->frame;
      match.len = static_cast<int32_t>(unit + 1 - first);
    }
    if (match.frame) return match;
  }
  return std::nullopt;
}

// The pointer is borrowed from the frame list, so it must not be kept across ClearImage.
const ImageFrame* AtlasIndexAsset::GetFrameByName(std::string_view name) {
  if (!m_imageTable) InitImageTable();
  const ImageFrame* const* frame = m_imageTable->Find(name);
  return frame ? *frame : nullptr;
}

void AtlasIndexAsset::AddImage(ImageFrame frame) {
  m_imageList.push_back(std::make_shared<ImageFrame>(std::move(frame)));
  m_imageTable.reset();
}

void AtlasIndexAsset::ClearImage() {
  m_imageList.clear();
  m_imageTable.reset();
}

void AtlasIndexAsset::InitImageTable() {
  // Filled aside first: if a duplicate name throws, m_imageTable stays as it was.
  Engine::Dictionary<std::string, const ImageFrame*> table;
  for (const auto& frame : m_imageList) table.Add(frame->name, frame.get());
  m_imageTable = std::move(table);
}

void AtlasIndexAsset::BuildUnicodeTree() {
  m_unicodeTree = std::make_unique<UnicodeImageTree>();
  m_firstUnits.reset();
  for (const auto& frame : m_imageList) {
    if (const std::optional<std::u16string> units = UnicodeToUTF16PairList(frame->name)) {
      AddToUnicodeTree(*m_unicodeTree, frame, *units);
      m_firstUnits.set(units->front());
    } else {
      LogMistake("Error: 表情名称错误：" + frame->name);
    }
  }
}

std::optional<std::u16string> AtlasIndexAsset::UnicodeToUTF16PairList(std::string_view name) {
  std::u16string units;
  for (std::string_view piece : Engine::Split(name, "-")) {
    piece = Engine::Trim(piece);
    uint32_t codePoint = 0;
    const auto [end, error] = std::from_chars(piece.data(), piece.data() + piece.size(), codePoint, 16);
    // The whole piece must be hexadecimal. "0x1f600" fails because parsing stops at the "x", and a
    // number too large for 32 bits reports an error.
    if (error != std::errc() || end != piece.data() + piece.size() || codePoint > 0x10FFFF) return std::nullopt;
    if (codePoint < 0x10000) {
      units += static_cast<char16_t>(codePoint);
    } else {
      // Code points above FFFF become a surrogate pair: 1f600 less 10000 is f600, whose upper bits
      // give D83D and whose lower ten give DE00.
      units += static_cast<char16_t>(0xD800 + ((codePoint - 0x10000) >> 10));
      units += static_cast<char16_t>(0xDC00 + (codePoint & 0x3FF));
    }
  }
  return units;
}

void AtlasIndexAsset::AddToUnicodeTree(UnicodeImageTree& root, std::shared_ptr<const ImageFrame> frame,
                                       std::u16string_view units) {
  if (units.empty()) return;
  UnicodeImageTree* node = &root;
  for (const char16_t unit : units.substr(0, units.size() - 1)) {
    UnicodeImageTree* child = (*node)[unit];
    // Add is called only for a missing child, since it would erase the frame of an existing one:
    // 1f1e8 must survive when 1f1e8-1f1f3 is added.
    node = child ? child : &node->Add(unit, nullptr);
  }
  node->Add(units.back(), std::move(frame));
}
