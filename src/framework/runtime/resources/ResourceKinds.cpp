/*
 * Chooses the class for a resource's kind and prepares its asset once the bundle is there. A table
 * maps the kind's text to a maker; later each class's OnLoadedLogic reads the main asset or the
 * whole bundle, mostly into a field that its getter hands out and Destroy empties. The resource
 * list and the tables are read into state outside the resource, which is why static methods can
 * reach them.
 */
#include "framework/runtime/resources/ResourceKinds.h"

#include "base/runtime/GlobleConfig.h"
#include "engine/content/Manifest.h"
#include "engine/device/ContentMistakes.h"
#include "engine/media/AudioClip.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceList.h"

namespace MavoGame {
namespace {

// Gives every class the same function signature, so that the table can hold plain pointers. The
// shared pointer is required: OnLoadedEvent calls shared_from_this.
template <class Kind>
std::shared_ptr<Resource> MakeResource(std::shared_ptr<ResInfo> info) {
  return std::make_shared<Kind>(std::move(info));
}

// "sceneCfgInfo" has no resource.
constexpr struct {
  std::string_view iType;
  // Kinds without preparation of their own use plain Resource, and icons share TextureResource
  // with textures. A new kind needs a row here, or no resource is made for it.
  std::shared_ptr<Resource> (*make)(std::shared_ptr<ResInfo>);
} kResourceMakers[] = {
    {ResType::None, MakeResource<Resource>},
    {ResType::ManifestResource, MakeResource<ManifestResource>},
    {ResType::ResInfosResource, MakeResource<ResInfosResource>},
    {ResType::CsvListResource, MakeResource<CsvListResource>},
    {ResType::PanelResource, MakeResource<Resource>},
    {ResType::EffectResource, MakeResource<Resource>},
    {ResType::IconResource, MakeResource<TextureResource>},
    {ResType::ModelResource, MakeResource<Resource>},
    {ResType::LightMapResource, MakeResource<LightMapResource>},
    {ResType::SceneDataResource, MakeResource<SceneDataResource>},
    {ResType::BoneResource, MakeResource<Resource>},
    {ResType::ShaderResource, MakeResource<ShaderResource>},
    {ResType::SoundResource, MakeResource<SoundResource>},
    {ResType::PreloadShaderResource, MakeResource<PreloadShaderResource>},
    {ResType::TimelineResource, MakeResource<Resource>},
    {ResType::TextureResource, MakeResource<TextureResource>},
    {ResType::SpineResource, MakeResource<Resource>},
    {ResType::SpriteAnimation, MakeResource<Resource>},
};

// Shared by SetCsvList, which puts the tables in, and the static OnLoadedLogic, which reads a blob
// into them.
struct CsvListState {
  CsvMgr::Tables m_mapCSV;
};

}  // namespace

std::shared_ptr<Resource> MakeResourceOfKind(std::shared_ptr<ResInfo> info) {
  // The description must not be null. It is moved only in the row that matches, so the comparisons
  // before still see it.
  for (const auto& [iType, make] : kResourceMakers) {
    if (iType == info->iType) return make(std::move(info));
  }
  return nullptr;
}

// ---- The two lists ----

bool ResInfosResource::OnLoadedLogic() {
  TakeMainBytes();
  // Moves the bytes out, so the resource doesn't keep them after the read. A missing asset is read
  // as empty bytes, and Read decides the result.
  return ResourceList::Read(std::exchange(m_byte, {}).value_or(Engine::Bytes()));
}

std::shared_ptr<ResInfo> ResInfosResource::GetResInfo(int32_t nResID) {
  return ResourceList::GetResInfo(nResID);
}

std::shared_ptr<ResInfo> ResInfosResource::GetResInfo(std::string_view strResName) {
  return ResourceList::GetResInfo(strResName);
}

RecordsByKey<ResInfo>& ResInfosResource::GetResInfoDict() {
  // This is the list's own map and no copy, so changes through the reference change the list.
  return ResourceList::Table()->m_mapIDResInfo;
}

bool CsvListResource::OnLoadedLogic() {
  TakeMainBytes();
  // Without a text asset this fails before the tables are touched.
  return m_byte && OnLoadedLogic(*m_byte);
}

void CsvListResource::SetCsvList(const CsvMgr::Tables& tables) {
  Engine::FreshState<CsvListState>().m_mapCSV = tables;
}

bool CsvListResource::OnLoadedLogic(const Engine::Bytes& bytes) {
  // SetCsvList has to supply the tables before a blob is read.
  return CsvBlob::Read(bytes, Engine::FreshState<CsvListState>().m_mapCSV);
}

// ---- Shaders ----

bool PreloadShaderResource::OnLoadedLogic() {
  Engine::ShaderCollection* collection = GetAsset<Engine::ShaderCollection>();
  // Loads the whole bundle before the warm-up, so that the shaders are in memory by then. This
  // also happens when the bundle has no collection.
  if (Engine::Bundle* bundle = GetAssetBundle()) bundle->LoadAll();
  if (collection) collection->WarmUp();
  return true;
}

bool ShaderResource::OnLoadedLogic() {
  // Called only to load the shader; the result isn't kept, and a missing one doesn't fail the
  // resource.
  GetAsset<Engine::Shader>();
  return true;
}

// ---- Light maps ----

bool LightMapResource::OnLoadedLogic() {
  // From here on GetTex has a value, even if the array stays empty. No value means not yet loaded,
  // or destroyed.
  m_Tex.emplace();
  if (Engine::Bundle* bundle = GetAssetBundle()) {
    // The cast below relies on LoadAll returning only objects of the class it is asked for.
    for (Engine::Asset* texture : bundle->LoadAll(Engine::ClassOf<Engine::Texture2D>()))
      m_Tex->emplace_back(static_cast<Engine::Texture2D*>(texture));
  }
  return true;
}

void LightMapResource::Destroy() {
  // The textures go before the base class releases their bundle. Taking them out of m_Tex keeps a
  // second call from destroying them again.
  if (const auto textures = std::exchange(m_Tex, std::nullopt)) {
    for (const Engine::Ref<Engine::Texture2D>& texture : *textures) Engine::DestroyNow(texture);
  }
  Resource::Destroy();
}

// ---- The manifest ----

bool ManifestResource::SetResource(const Engine::WebRequest* handler) {
  // In the Update state the base class only stores the bytes for saving, so the bundle is opened
  // here as well. In the Game state the base class has already opened it.
  if (Resource::SetResource(handler) && GlobleConfig::m_gameState == eGameState::Update) OpenOwnBundle(*handler);
  return true;
}

Engine::Manifest* ManifestResource::GetManifest() {
  // Loaded on first use and then kept. While there is no bundle or no manifest, the result is null
  // and the next call tries again.
  if (!m_manifest && GetAssetBundle()) m_manifest = GetAssetBundle()->Load<Engine::Manifest>(Engine::Manifest::kName);
  return m_manifest;
}

Engine::Dictionary<std::string, std::string> ManifestResource::GetNameAndHashId() {
  Engine::Dictionary<std::string, std::string> hashes;
  if (const Engine::Manifest* manifest = GetManifest()) {
    for (const Engine::Manifest::Entry& entry : manifest->Entries()) {
      // The first entry of a name wins: "a" with hash 1 and then "a" with hash 2 gives 1.
      if (!hashes.Contains(entry.name)) hashes.Add(entry.name, entry.hash);
    }
  }
  return hashes;
}

// ---- Scene data, sounds and sprites ----

bool SceneDataResource::OnLoadedLogic() {
  TakeMainBytes();
  // Succeeds without a text asset too; GetData then has no value, which callers must check.
  return true;
}

bool SoundResource::OnLoadedLogic() {
  m_audioClip = GetAsset<Engine::AudioClip>();
  if (!m_audioClip) Engine::ReportMistake("声音资源为空：" + GetResInfo()->strName);
  // Unlike shaders and textures, a sound without its asset fails its loaded logic.
  return m_audioClip != nullptr;
}

void SoundResource::Destroy() {
  Resource::Destroy();
  // Makes GetAudioClip return null afterwards instead of a clip from the released bundle.
  m_audioClip = nullptr;
}

Engine::AudioClip* SoundResource::GetAudioClip() const {
  return m_audioClip;
}

bool TextureResource::OnLoadedLogic() {
  atlas = GetAsset<Engine::SpriteAtlas>();
  return true;
}

void TextureResource::Destroy() {
  Resource::Destroy();
  atlas = nullptr;
}

Engine::Sprite* TextureResource::GetTexture(std::string_view name) const {
  // Null stands for a missing atlas, whether it never loaded or was dropped by Destroy.
  return atlas ? atlas->Find(name) : nullptr;
}

}  // namespace MavoGame
