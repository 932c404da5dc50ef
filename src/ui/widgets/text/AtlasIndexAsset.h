#pragma once

#include <array>
#include <bitset>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Vectors.h"

// One picture of an emoji atlas.
struct ImageFrame {
  std::string name;                   // the emoji's code points in hexadecimal, joined by "-"
  std::array<Engine::Vector2, 4> uv;  // top left, top right, bottom right, bottom left
  std::vector<float> offset;          // moves the left, right, top and bottom edge, in emoji sizes; all four or none
};

// A node of the trie over the 16-bit units of all emoji.
struct UnicodeImageTree {
  std::shared_ptr<const ImageFrame> frame;  // of the emoji that ends here, if any
  std::unordered_map<char16_t, std::unique_ptr<UnicodeImageTree>> branch;

  UnicodeImageTree* operator[](char16_t unit) const;
  // Creates the child when it is missing. Its frame is replaced in either case.
  UnicodeImageTree& Add(char16_t unit, std::shared_ptr<const ImageFrame> childFrame);
};

struct ImageTreeSearchResult {
  std::shared_ptr<const ImageFrame> frame;
  int32_t index = 0, len = 0;  // in 16-bit units
};

// Lists the pictures of an emoji atlas and finds their emoji in a text. A file "*.emoji" has a line for each picture,
// with its left, bottom, right and top texture coordinate:
//
//   frame 1f600 0.25 0 0.5 1
//   frame 1f1e8-1f1f3 0.5 0 0.75 1 offset -0.1 0.1 0 0
class AtlasIndexAsset final : public Engine::Asset {
 public:
  static void Describe(Engine::TypeInfo<AtlasIndexAsset>& type);
  static Engine::Asset* Load(Engine::AssetFile file);

  // The first emoji at or after `start`; of several that begin there, the longest. The first search builds the trie,
  // and frames that are added later are not found until BuildUnicodeTree is called.
  std::optional<ImageTreeSearchResult> SearchFrame(std::u16string_view text, int32_t start);
  const ImageFrame* GetFrameByName(std::string_view name);

  void AddImage(ImageFrame frame);
  void ClearImage();
  void InitImageTable();  // throws DuplicateKey when two frames have one name
  void BuildUnicodeTree();

  // The units of the emoji that a frame's name stands for; nothing for an invalid name.
  static std::optional<std::u16string> UnicodeToUTF16PairList(std::string_view name);
  static void AddToUnicodeTree(UnicodeImageTree& root, std::shared_ptr<const ImageFrame> frame,
                               std::u16string_view units);

  void TakeContent(const Asset& original) override;

 private:
  std::vector<std::shared_ptr<const ImageFrame>> m_imageList;
  std::optional<Engine::Dictionary<std::string, const ImageFrame*>> m_imageTable;
  std::unique_ptr<UnicodeImageTree> m_unicodeTree;
  std::bitset<0x10000> m_firstUnits;  // of all emoji: plain text is passed over without a lookup in the trie
};
