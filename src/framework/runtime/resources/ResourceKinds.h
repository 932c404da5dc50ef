#pragma once

#include "framework/config/csv/CsvMgr.h"
#include "framework/runtime/resources/Resource.h"

namespace Engine {
class AudioClip;
class Manifest;
class Sprite;
class SpriteAtlas;
class Texture2D;
}  // namespace Engine

namespace MavoGame {

// The kinds of resource that do more than instantiate their main asset.

// The resource of the description's kind, or null for a kind that has none.
std::shared_ptr<Resource> MakeResourceOfKind(std::shared_ptr<ResInfo> info);

// The list of all resources, "allresinfo". Its lookups outlive it (ResourceList.h).
class ResInfosResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;

  using Resource::GetResInfo;
  // A miss is logged and gives null.
  static std::shared_ptr<ResInfo> GetResInfo(int32_t nResID);
  static std::shared_ptr<ResInfo> GetResInfo(std::string_view strResName);
  static RecordsByKey<ResInfo>& GetResInfoDict();

  static void Describe(Engine::TypeInfo<ResInfosResource>& type);
};

// The blob of all tables, "allcsvinfo" (CsvBlob.h).
class CsvListResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;

  static void SetCsvList(const CsvMgr::Tables& tables);  // into which blobs are read
  static bool OnLoadedLogic(const Engine::Bytes& bytes);

  static void Describe(Engine::TypeInfo<CsvListResource>& type);
};

// A bundle of shaders that are made ready when it has loaded.
class PreloadShaderResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;

  static void Describe(Engine::TypeInfo<PreloadShaderResource>& type);
};

// A bundle with a shader.
class ShaderResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;

  static void Describe(Engine::TypeInfo<ShaderResource>& type);
};

// A bundle with the baked light of a scene.
class LightMapResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;
  void Destroy() override;
  const std::optional<Engine::Array<Engine::Ref<Engine::Texture2D>>>& GetTex() const { return m_Tex; }

  static void Describe(Engine::TypeInfo<LightMapResource>& type);

 private:
  std::optional<Engine::Array<Engine::Ref<Engine::Texture2D>>> m_Tex;
};

// The list of all bundles.
class ManifestResource : public Resource {
 public:
  using Resource::Resource;
  bool SetResource(const Engine::WebRequest* handler) override;  // the update reads it, so it has its bundle then too
  Engine::Manifest* GetManifest();
  Engine::Dictionary<std::string, std::string> GetNameAndHashId();

  static void Describe(Engine::TypeInfo<ManifestResource>& type);

 private:
  Engine::Ref<Engine::Manifest> m_manifest;
};

// A bundle with the walls or the heights of a scene.
class SceneDataResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;
  const std::optional<Engine::Bytes>& GetData() const { return m_byte; }

  static void Describe(Engine::TypeInfo<SceneDataResource>& type);
};

// A bundle with a sound.
class SoundResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;
  void Destroy() override;
  Engine::AudioClip* GetAudioClip() const;

  static void Describe(Engine::TypeInfo<SoundResource>& type);

 private:
  Engine::Ref<Engine::AudioClip> m_audioClip;
};

// A bundle with pictures.
class TextureResource : public Resource {
 public:
  using Resource::Resource;
  bool OnLoadedLogic() override;
  void Destroy() override;
  Engine::Sprite* GetTexture(std::string_view name) const;

  static void Describe(Engine::TypeInfo<TextureResource>& type);

 private:
  Engine::Ref<Engine::SpriteAtlas> atlas;
};

}  // namespace MavoGame
