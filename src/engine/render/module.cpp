/*
 * Makes the classes of the render module known to the registry, and tells the asset system which
 * files they are loaded from. DescribeRender is the way in: it adds the classes one by one and
 * then calls AddAssetKinds. A new class needs a line in the first list, and one in the second as
 * well if it comes from a file.
 */
#include "engine/render/module.h"

#include "engine/content/AssetKinds.h"
#include "engine/render/DrawFeature.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Gui.h"
#include "engine/render/Lines.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Each entry joins a class, its file endings, parted by spaces, and the function that loads it.
void AddAssetKinds() {
  AssetKinds::Add({&ClassOf<Texture2D>, "png", Texture2D::Load});
  // Shares its ending with Texture2D, so a png file alone does not tell which of the two is meant;
  // the class has to be known too. It is also the only entry with a fourth part.
  AssetKinds::Add({&ClassOf<Sprite>, "png", Sprite::Load, Sprite::Expect});
  AssetKinds::Add({&ClassOf<SpriteAtlas>, "atlas spriteatlas", SpriteAtlas::Load});
  AssetKinds::Add({&ClassOf<Mesh>, "mesh", Mesh::Load});
  AssetKinds::Add({&ClassOf<RenderTexture>, "rendertexture", RenderTexture::Load});
  AssetKinds::Add({&ClassOf<Shader>, "shader", Shader::Load});
  AssetKinds::Add({&ClassOf<ShaderCollection>, "shaders shadervariants", ShaderCollection::Load});
  AssetKinds::Add({&ClassOf<RenderPipeline>, "pipeline", RenderPipeline::Load});
  AssetKinds::Add({&ClassOf<Material>, "material mat", Material::Load});
}

}  // namespace

void DescribeRender(ClassRegistry& registry) {
  registry.Add<PropertyValues>();
  registry.Add<ShaderGlobals>();
  registry.Add<Shader>();
  registry.Add<ShaderCollection>();
  registry.Add<Material>();
  // Texture stands before Texture2D here, and Renderer before SpriteRenderer: a base comes ahead
  // of the class that extends it.
  registry.Add<Texture>();
  registry.Add<Texture2D>();
  registry.Add<Sprite>();
  registry.Add<SpriteAtlas>();
  registry.Add<Mesh>();
  registry.Add<Gradient>();
  registry.Add<ColourKey>();
  registry.Add<AlphaKey>();
  registry.Add<Renderer>();
  registry.Add<MeshRenderer>();
  registry.Add<SkinnedMeshRenderer>();
  registry.Add<SpriteRenderer>();
  registry.Add<StripRenderer>();
  registry.Add<LineRenderer>();
  registry.Add<TrailRenderer>();
  registry.Add<ParticleRenderer>();
  registry.Add<Camera>();
  registry.Add<RenderTextureSize>();
  registry.Add<RenderTexture>();
  registry.Add<RenderFeature>();
  registry.Add<DrawFeature>();
  registry.Add<PipelineRenderer>();
  registry.Add<RenderPipeline>();
  registry.Add<PipelineSettings>();
  registry.Add<Lightmap>();
  registry.Add<SceneSettings>();
  registry.Add<Light>();
  registry.Add<Lines>();
  registry.Add<GuiStyle>();
  registry.Add<Gui>();
  AddAssetKinds();
}

}  // namespace Engine
