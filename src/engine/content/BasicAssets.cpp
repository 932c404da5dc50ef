/*
 * Turns the bytes of simple files into assets: the table at the end pairs each class with its
 * extensions and a loader, which takes an AssetFile and returns a new asset. Text and bytes are
 * stored unchanged, and a byte-order mark is dropped only when they are read as text.
 */
#include "engine/content/BasicAssets.h"

#include "engine/content/AssetKinds.h"
#include "engine/content/Description.h"
#include "engine/content/Manifest.h"
#include "engine/content/Template.h"
#include "engine/values/Characters.h"
#include "engine/values/Curve.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// The result points into `bytes`, so it must not outlive them.
std::string_view AsText(const std::vector<uint8_t>& bytes) {
  return WithoutByteOrderMark({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

template <class T>
Asset* LoadBytes(AssetFile file) {
  T* asset = New<T>();
  asset->SetBytes(std::move(file.bytes));
  return asset;
}

Asset* LoadTemplate(AssetFile file) {
  return ReadTemplate(AsText(file.bytes), file.path, file.find);
}

Asset* LoadCurve(AssetFile file) {
  std::vector<CurveKey> keys;
  ReadDescription(file, [&](const DescriptionLine& line) {
    // Numbers left out stay 0: "0.5 2" gives the key {0.5, 2, 0, 0}. A fifth word throws before a
    // key is added, which costs that line alone.
    float numbers[4] = {};
    if (line.words.size() > std::size(numbers)) throw FormatError("a key has at most four numbers");
    for (size_t i = 0; i < line.words.size(); ++i) numbers[i] = line.Number(i);
    keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
  });
  CurveAsset* asset = New<CurveAsset>();
  asset->GetCurve()->SetKeys(std::move(keys));
  return asset;
}

}  // namespace

std::string TextAsset::Text() const {
  return std::string(AsText(m_bytes));
}

CurveAsset::CurveAsset() : m_curve(std::make_shared<Curve>()) {}

std::vector<AssetKind> BasicAssetKinds() {
  return {
      {&ClassOf<Template>, "template", LoadTemplate},
      {&ClassOf<TextAsset>, "txt json xml lua csv html md", LoadBytes<TextAsset>},
      {&ClassOf<CurveAsset>, "curve", LoadCurve},
      {&ClassOf<Manifest>, "manifest", Manifest::Load},
      {&ClassOf<BytesAsset>, "", LoadBytes<BytesAsset>},
  };
}

}  // namespace Engine
