#include "engine/content/module.h"

#include "engine/content/BasicAssets.h"
#include "engine/content/Bundle.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Manifest.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/values/Curve.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Scripts name the class that they want; without one, any will do.
const ClassInfo& ClassNamed(const std::string& name) {
  const ClassInfo* info = name.empty() ? &ClassOf<Asset>() : ClassRegistry::Instance().Find(name);
  if (!info) throw ArgumentError("There is no class \"" + name + "\"");
  return *info;
}

// The built-in asset at a path without extension, such as "UI/Sample/Card"; nil when there is none. `className` chooses
// among several of that path.
Asset* LoadResource(const std::string& path, const std::string& className) {
  return Resources::Load(path, ClassNamed(className));
}
// Loads a built-in asset in a later frame.
std::shared_ptr<LoadRequest> LoadResourceLater(const std::string& path, const std::string& className) {
  return Resources::LoadLater(path, ClassNamed(className));
}
// The asset of that bare name or stored path, without case; nil when the bundle has none, an error when it is damaged.
// `className` chooses among several of that name.
Asset* LoadFromBundle(Bundle& bundle, const std::string& name, const std::string& className) {
  return bundle.Load(name, ClassNamed(className));
}
// All assets of the bundle, or those of a class.
std::vector<Asset*> LoadAllFromBundle(Bundle& bundle, const std::string& className) {
  return bundle.LoadAll(ClassNamed(className));
}
// Loads an asset of the bundle in a later frame.
std::shared_ptr<LoadRequest> LoadLaterFromBundle(Bundle& bundle, const std::string& name,
                                                 const std::string& className) {
  return bundle.LoadLater(name, ClassNamed(className));
}

// A copy of a node, a template or another asset. Without a parent a node stays at the top of the scene. With
// `keepWorldPlacement` it stands where the original stands in the world, not in its parent.
Object* CopyObject(Object* original, Node* parent, bool keepWorldPlacement) {
  if (!original) throw NullReference("There is nothing to copy");
  return Instantiate(*original, parent, keepWorldPlacement);
}

}  // namespace

void Asset::Describe(TypeInfo<Asset>& type) {
  type.Base<Object>().Property<&Asset::Name, &Asset::SetName>("name");
}
void Template::Describe(TypeInfo<Template>& type) {
  type.Base<Asset>().Property<&Template::Root>("node");
}
void TextAsset::Describe(TypeInfo<TextAsset>& type) {
  type.Base<Asset>().Field<&TextAsset::m_bytes>("bytes").Property<&TextAsset::Text>("text");
}
void BytesAsset::Describe(TypeInfo<BytesAsset>& type) {
  type.Base<TextAsset>();
}
void CurveAsset::Describe(TypeInfo<CurveAsset>& type) {
  type.Base<Asset>().Field<&CurveAsset::m_curve>("curve");
}
void Manifest::Describe(TypeInfo<Manifest>& type) {
  type.Base<Asset>()
      .Method<&Manifest::BundleNames>("BundleNames")
      .Method<&Manifest::DependenciesOf>("DependenciesOf")
      .Method<&Manifest::HashOf>("HashOf");
}
void LoadRequest::Describe(TypeInfo<LoadRequest>& type) {
  type.Method<&LoadRequest::IsDone>("IsDone")
      .Property<&LoadRequest::Progress>("progress")
      .Property<&LoadRequest::Result>("result")
      .Property<&LoadRequest::Results>("results");
}
void Resources::Describe(TypeInfo<Resources>& type) {
  type.Method<&LoadResource>("Load").Defaults("").Method<&LoadResourceLater>("LoadLater").Defaults("");
  type.Method<&CopyObject>("Instantiate").Defaults(nullptr, false);
  type.Method<&Resources::Unload>("Unload")
      .Method<&Resources::UnloadUnused>("UnloadUnused")
      .Method<&Resources::ReclaimMemory>("ReclaimMemory");
}
void Bundle::Describe(TypeInfo<Bundle>& type) {
  type.Base<Asset>()
      .Method<&Bundle::Open>("Open")
      .Defaults(0)
      .Method<&Bundle::OpenLater>("OpenLater")
      .Defaults(0)
      .Method<&Bundle::All>("All")
      .Method<&Bundle::Has>("Has")
      .Method<&Bundle::Unload>("Unload")
      .Property<&Bundle::AssetNames>("assetNames");
  type.Extension<&LoadFromBundle>("Load")
      .Defaults("")
      .Extension<&LoadAllFromBundle>("LoadAll")
      .Defaults("")
      .Extension<&LoadLaterFromBundle>("LoadLater")
      .Defaults("");
}

void DescribeContent(ClassRegistry& registry) {
  registry.Add<Asset>();
  registry.Add<Template>();
  registry.Add<TextAsset>();
  registry.Add<BytesAsset>();
  registry.Add<CurveAsset>();
  registry.Add<Manifest>();
  registry.Add<LoadRequest>();
  registry.Add<Resources>();
  registry.Add<Bundle>();
}

}  // namespace Engine
