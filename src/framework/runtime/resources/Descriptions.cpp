/*
 * Describes the resource classes, the download helper and the factory to the type system, so that
 * their members can be reached by name. Resource lists the shared members once; each kind names it
 * as its base and adds its own. Overloaded functions are picked by their signature and get their
 * name as text.
 */
#include "engine/content/Manifest.h"
#include "engine/media/AudioClip.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "framework/runtime/DescribeManager.h"
#include "framework/runtime/resources/DownLoadHelper.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/resources/ResourceKinds.h"

namespace MavoGame {

void Resource::Describe(Engine::TypeInfo<Resource>& type) {
  using T = Resource;
  // The members are template arguments, so renaming or removing one in the class stops the build
  // here instead of failing at run time.
  DescribeMembers<&T::OnLoadedLogic, &T::InstantiateGameObject, &T::Destroy, &T::OnLoadedEvent, &T::SaveToDisk,
                  &T::m_loadedEvent>(type);
  DescribeMembers<&T::AddRef, &T::SubRef, &T::IsLoaded, &T::GetState, &T::SetState, &T::GetResInfo,
                  &T::GetDownLoadProcess, &T::SetDownLoadProcess, &T::GetCacheTime, &T::SetCacheTime,
                  &T::UpdatingCacheTime>(type);
  DescribeMembers<&T::SetDPResource, &T::SetResourceWithAssetBundle, &T::SetResourceWithObject>(type);
  // The last call's result is the type description again, which lets the constructor be chained to
  // it.
  DescribeMembers<&T::m_fullUrl, &T::m_state, &T::m_assertBundle, &T::m_fDownLoadProcess, &T::m_ref>(type)
      .Constructor<std::shared_ptr<ResInfo>>();
}

void ResInfosResource::Describe(Engine::TypeInfo<ResInfosResource>& type) {
  using T = ResInfosResource;
  // Both overloads, by id and by name, share one registered name, and Pick chooses between them
  // because &T::GetResInfo alone is ambiguous. The form without arguments is described with
  // Resource.
  type.Base<Resource>()
      .Method<Engine::Pick<std::shared_ptr<ResInfo>(int32_t)>(&T::GetResInfo)>("GetResInfo")
      .Method<Engine::Pick<std::shared_ptr<ResInfo>(std::string_view)>(&T::GetResInfo)>("GetResInfo")
      .Method<&T::GetResInfoDict>("GetResInfoDict");
}

void CsvListResource::Describe(Engine::TypeInfo<CsvListResource>& type) {
  using T = CsvListResource;
  // OnLoadedLogic is cast to a plain function pointer, which fits only a static member: this
  // overload takes the bytes and needs no object. The one that works on a loaded resource is
  // described with Resource.
  type.Base<Resource>()
      .Method<&T::SetCsvList>("SetCsvList")
      .Method<static_cast<bool (*)(const Engine::Bytes&)>(&T::OnLoadedLogic)>("OnLoadedLogic");
}

void PreloadShaderResource::Describe(Engine::TypeInfo<PreloadShaderResource>& type) {
  // This kind adds no members of its own; what can be reached by name is what Resource describes.
  type.Base<Resource>();
}

void ShaderResource::Describe(Engine::TypeInfo<ShaderResource>& type) {
  type.Base<Resource>();
}

void LightMapResource::Describe(Engine::TypeInfo<LightMapResource>& type) {
  using T = LightMapResource;
  // Base gives the description back, so the base is set before the kind's own members are added.
  DescribeMembers<&T::GetTex>(type.Base<Resource>());
}

void ManifestResource::Describe(Engine::TypeInfo<ManifestResource>& type) {
  using T = ManifestResource;
  DescribeMembers<&T::GetManifest, &T::GetNameAndHashId>(type.Base<Resource>());
}

void SceneDataResource::Describe(Engine::TypeInfo<SceneDataResource>& type) {
  using T = SceneDataResource;
  DescribeMembers<&T::GetData>(type.Base<Resource>());
}

void SoundResource::Describe(Engine::TypeInfo<SoundResource>& type) {
  using T = SoundResource;
  DescribeMembers<&T::GetAudioClip>(type.Base<Resource>());
}

void TextureResource::Describe(Engine::TypeInfo<TextureResource>& type) {
  using T = TextureResource;
  DescribeMembers<&T::GetTexture>(type.Base<Resource>());
}

void DownLoadHelper::Describe(Engine::TypeInfo<DownLoadHelper>& type) {
  // Only the base is described, so InitNewDownLoad and IsBusy aren't offered by name.
  type.Base<Engine::Component>();
}

void ResourceFactory::Describe(Engine::TypeInfo<ResourceFactory>& type) {
  using T = ResourceFactory;
  using Loaded = std::shared_ptr<Resource>;
  // Defaults belongs to the method just before it and must therefore be repeated for each
  // overload. With it, LoadResource can be called with an id, a name or a description alone, and
  // the callback is null.
  DescribeManager<&T::GC, &T::GetLoadResource, &T::GetUnLoadResource>(type)
      .Method<Engine::Pick<Loaded(int32_t, ResourceCallback)>(&T::LoadResource)>("LoadResource")
      .Defaults(nullptr)
      .Method<Engine::Pick<Loaded(std::string_view, ResourceCallback)>(&T::LoadResource)>("LoadResource")
      .Defaults(nullptr)
      .Method<Engine::Pick<Loaded(std::shared_ptr<ResInfo>, ResourceCallback)>(&T::LoadResource)>("LoadResource")
      .Defaults(nullptr)
      .Method<&T::UnLoadResource>("UnLoadResource")
      .Defaults(nullptr, false);
}

}  // namespace MavoGame
