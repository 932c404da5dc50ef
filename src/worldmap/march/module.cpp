#include "worldmap/module.h"

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/values/Fields.h"
#include "worldmap/march/RTSBattlePath.h"
#include "worldmap/march/TextureOffsetAnimation.h"

using Engine::TypeInfo;

void TextureOffsetAnimation::Describe(TypeInfo<TextureOffsetAnimation>& type) {
  type.Base<Engine::Component>()
      .Field<&TextureOffsetAnimation::TilingXInit>("TilingXInit")
      .State<&TextureOffsetAnimation::TilingXMultiplier>("TilingXMultiplier");
}

void RTSBattlePath::Describe(TypeInfo<RTSBattlePath>& type) {
  using P = RTSBattlePath;
  type.Base<Engine::Component>();
  Engine::DescribeFields<&P::m_texture_list, &P::m_start_point_texture_list, &P::m_end_point_texture_list,
                         &P::m_sub_material_list>(type);
  type.Method<&P::SetWayPoint>("SetWayPoint")
      .Method<&P::SetPathSegment>("SetPathSegment")
      .Method<&P::SetStartPointPosition>("SetStartPointPosition")
      .Method<&P::SetStartEndPointVisible>("SetStartEndPointVisible")
      .Method<&P::SetStartEndPointTexture>("SetStartEndPointTexture")
      .Method<&P::SetStartEndPointScale>("SetStartEndPointScale")
      .Method<&P::SetPathTexture>("SetPathTexture")
      .Method<&P::SetPathWidth>("SetPathWidth")
      .Method<&P::SetPathColor>("SetPathColor")
      .Method<&P::AddSubMaterial>("AddSubMaterial")
      .Method<&P::RemoveSubMaterial>("RemoveSubMaterial")
      .Method<&P::SetGradientAlpha>("SetGradientAlpha")
      .Method<&P::ClearGradient>("ClearGradient")
      .Method<&P::Show>("Show")
      .Method<&P::Hide>("Hide")
      .Method<&P::FadeIn>("FadeIn")
      .Method<&P::FadeOut>("FadeOut")
      .Method<&P::KillTweenAlpha>("KillTweenAlpha")
      .Method<&P::SetRenderersColor>("SetRenderersColor")
      .Method<&P::SetRenderEndColor>("SetRenderEndColor");
}

void DescribeWorldMarches(Engine::ClassRegistry& registry) {
  registry.Add<EnumRTSBattlePathColor>();
  registry.Add<TextureOffsetAnimation>();
  registry.Add<RTSBattlePath>();
}
