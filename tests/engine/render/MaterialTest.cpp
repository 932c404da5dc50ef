#include "engine/render/Material.h"

#include "engine/content/AssetStore.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Shader.h"
#include "engine/render/SpriteRenderer.h"

namespace Engine {
namespace {

class MaterialTest : public RenderTest {
 protected:
  MeshRenderer* MakeRenderer(Material* material) {
    auto* renderer = world.Make("thing")->Add<MeshRenderer>();
    renderer->SetSharedMaterial(material);
    return renderer;
  }
  static Material* MakeMaterial(std::string_view shader = "Sprites-Default") {
    Material* material = New<Material>(Shader::Find(shader));
    material->SetName("paint");
    return material;
  }
};

TEST_F(MaterialTest, KeepsItsThreeScopesApart) {
  Material* shared = MakeMaterial();
  MeshRenderer *first = MakeRenderer(shared), *second = MakeRenderer(shared);

  Material* own = first->OwnMaterial();
  own->SetColour("_Color", Colour::Red);
  EXPECT_NE(own, shared);
  EXPECT_NE(own->Name().find('('), std::string::npos);
  EXPECT_EQ(first->OwnMaterial(), own);
  EXPECT_EQ(first->SharedMaterial(), own);
  EXPECT_EQ(second->SharedMaterial(), shared);
  EXPECT_EQ(shared->GetColour("_Color"), Colour::White);

  PropertyValues block = second->Block();
  block.SetFloat("_AlphaCof", 0.5f);
  second->SetBlock(block);
  PropertyValues other = second->Block();
  other.SetColour("_TintColor", Colour::Blue);
  second->SetBlock(other);
  EXPECT_EQ(second->Block().GetFloat("_AlphaCof"), 0.5f);
  EXPECT_EQ(second->Block().GetColour("_TintColor"), Colour::Blue);
  EXPECT_EQ(second->Block().GetFloat("_Clip"), 0);
  EXPECT_FALSE(shared->IsSet("_AlphaCof") || shared->IsSet("_TintColor"));
  EXPECT_FALSE(first->HasBlock());
}

TEST_F(MaterialTest, OwnCopiesEndWithTheirRenderer) {
  Material* shared = MakeMaterial();
  MeshRenderer* renderer = MakeRenderer(shared);
  const Ref<Material> own = renderer->OwnMaterial();
  own->SetFloat("_Clip", 0.25f);
  renderer->SetMesh(Mesh::Sphere());
  const Ref<Mesh> ownMesh = renderer->OwnMesh();
  ownMesh->SetTriangles({0, 1, 2});

  const Node* copy = Instantiate(renderer->GetNode());
  DestroyNow(&renderer->GetNode());
  EXPECT_EQ(own, nullptr);
  EXPECT_FALSE(shared->IsDestroyed());
  EXPECT_EQ(ownMesh, nullptr);
  // A copy of the renderer had taken over what it looked like.
  ASSERT_NE(copy->Get<MeshRenderer>()->SharedMesh(), nullptr);
  EXPECT_EQ(copy->Get<MeshRenderer>()->SharedMesh()->Triangles().size(), 3u);
  ASSERT_NE(copy->Get<MeshRenderer>()->SharedMaterial(), nullptr);
  EXPECT_EQ(copy->Get<MeshRenderer>()->SharedMaterial()->GetFloat("_Clip"), 0.25f);
}

TEST_F(MaterialTest, KeepsItsValuesWhenTheShaderChanges) {
  Material* material = MakeMaterial();
  EXPECT_EQ(material->RenderQueue(), 3000);
  EXPECT_EQ(material->GetFloat("_UIShaderZTest"), 4);
  material->SetInt("_IsGray", 1);
  EXPECT_FALSE(material->HasProperty("_IsGray"));

  material->SetShader(Shader::Find("Eff/MainTex-Gray"));
  EXPECT_TRUE(material->HasProperty("_IsGray"));
  EXPECT_EQ(material->GetInt("_IsGray"), 1);
  EXPECT_EQ(material->GetFloat("_UIShaderZTest"), 0);

  material->SetShader(nullptr);
  EXPECT_EQ(material->GetInt(PropertyKey("_IsGray").id), 1);
  EXPECT_EQ(material->GetColour("_Color"), Colour());
}

TEST_F(MaterialTest, HoldsScaleAndOffsetOfATextureAsAVector) {
  Material* material = MakeMaterial();
  EXPECT_EQ(material->GetTextureScale("_MainTex"), (Vector2{1, 1}));
  material->SetTextureOffset("_MainTex", {0.5f, 0.25f});
  EXPECT_EQ(material->GetVector("_MainTex_ST"), (Vector4{1, 1, 0.5f, 0.25f}));
  material->SetVector("_MainTex_ST", {2, 3, 0, 0});
  EXPECT_EQ(material->GetTextureScale("_MainTex"), (Vector2{2, 3}));
}

TEST_F(MaterialTest, HasOneDefault) {
  EXPECT_EQ(Material::Default(), Material::Default());
  EXPECT_EQ(Material::Default()->Name(), "default");
  EXPECT_EQ(Material::Default()->GetShader(), Shader::Find("Sprites-Default"));
  const auto* sprite = world.Make("picture")->Add<SpriteRenderer>();
  EXPECT_EQ(sprite->SharedMaterial()->Name(), "Sprites-Default");
  EXPECT_EQ(sprite->SharedMaterial(), world.Make("other")->Add<SpriteRenderer>()->SharedMaterial());
}

TEST_F(MaterialTest, TemplatesNameMaterials) {
  const std::string text = R"(<Node name="picture">
  <SpriteRenderer sortingOrder="3" colour="#FF0000FF" />
  <MeshRenderer>
    <sharedMaterials>
      <Item value="Materials/UGUI_Grey" />
    </sharedMaterials>
  </MeshRenderer>
</Node>
)";
  const AssetFinder find = [](std::string_view path, const ClassInfo& wanted) { return FindAsset(path, wanted); };
  const Template* content = ReadTemplate(text, "picture.template", find);
  const Node* node = Instantiate(*content);
  EXPECT_EQ(node->Get<SpriteRenderer>()->SortingOrder(), 3);
  EXPECT_EQ(node->Get<SpriteRenderer>()->SharedMaterial(), Material::DefaultOfSprites());
  EXPECT_EQ(WriteTemplate(*content), text);
  EXPECT_EQ(node->Get<MeshRenderer>()->SharedMaterial()->GetInt("_IsGray"), 1);
}

TEST_F(MaterialTest, FindsTheShadersThatTheGameNames) {
  for (const char* name : {"Sprites-Default", "ScreenDarken", "ShadowPlanr", "Eff/MainTex-Gray",
                           "Legacy Shaders/Diffuse", "Unlit/Light Sweep", "Vorn/UI/Button",
                           "MavoShader/Particle/ColorMask_RectClip", "NewP/Character_ShowSpec_H", "Lines"}) {
    const Shader* shader = Shader::Find(name);
    ASSERT_NE(shader, nullptr) << name;
    EXPECT_EQ(shader->Name(), name);
  }
  EXPECT_EQ(Shader::Find("NewP/Character_ShowSpec")->FindPass("ShadowPlanr"), 1);
  EXPECT_EQ(Shader::Find("Sprites-Default")->FindPass("ShadowPlanr"), -1);
  EXPECT_EQ(Shader::Find("Nothing"), nullptr);
}

TEST_F(MaterialTest, GlobalsAreReadBack) {
  ShaderGlobals::Values().SetFloat("_offset", 0.1f);
  ShaderGlobals::Switches().Enable("_LOWDEVICE_ON");
  EXPECT_EQ(ShaderGlobals::Values().GetFloat("_offset"), 0.1f);
  EXPECT_EQ(ShaderGlobals::Values().GetColour("GlobalColor"), Colour());
  EXPECT_TRUE(ShaderGlobals::Switches().Has("_LOWDEVICE_ON"));
  SceneControl::Reset();
  EXPECT_FALSE(ShaderGlobals::Values().IsSet("_offset"));
}

}  // namespace
}  // namespace Engine
