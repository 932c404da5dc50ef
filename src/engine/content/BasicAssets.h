#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Curve;

// A file as it is, and as text without a byte-order mark.
class TextAsset : public Asset {
 public:
  static void Describe(TypeInfo<TextAsset>& type);
  const std::vector<uint8_t>& Bytes() const { return m_bytes; }
  void SetBytes(std::vector<uint8_t> bytes) { m_bytes = std::move(bytes); }
  std::string Text() const;

 private:
  std::vector<uint8_t> m_bytes;
};

// A binary file.
class BytesAsset final : public TextAsset {
 public:
  static void Describe(TypeInfo<BytesAsset>& type);
};

// A curve in a file: a line for each key, with its time, its value, and its incoming and outgoing tangents.
class CurveAsset final : public Asset {
 public:
  static void Describe(TypeInfo<CurveAsset>& type);
  CurveAsset();
  const std::shared_ptr<Curve>& GetCurve() const { return m_curve; }

 private:
  std::shared_ptr<Curve> m_curve;
};

// Templates, texts, curves, manifests of bundles, and bytes.
std::vector<AssetKind> BasicAssetKinds();

}  // namespace Engine
