/*
 * Makes sprites from whole images, from the lines of an atlas text, and as placeholders for an
 * atlas that is still to come. SpriteAtlas::Load reads and checks the sprites one by one, hands
 * them to an atlas that owns them, and lastly marks those with a close neighbour, which moves
 * their texture coordinates inwards. Placeholders and copies are filled through TakeContent, which
 * raises the change event at its end so that listeners can look again.
 */
#include "engine/render/Sprite.h"

#include <algorithm>
#include <memory>

#include "engine/content/AssetKinds.h"
#include "engine/content/AtlasRequests.h"
#include "engine/content/Description.h"
#include "engine/content/Instantiate.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Rectangles.h"

namespace Engine {

Sprite* Sprite::Make(Texture* texture, const Rectangle& rectangle, Vector2 pivot, float pixelsPerUnit, Vector4 border) {
  Sprite* sprite = New<Sprite>();
  sprite->m_texture = texture;
  sprite->m_rectangle = rectangle;
  sprite->m_pivot = pivot;
  // GetBounds() divides by this, so zero and negative values become 100.
  sprite->m_pixelsPerUnit = pixelsPerUnit > 0 ? pixelsPerUnit : 100;
  sprite->m_border = border;
  return sprite;
}

Texture* Sprite::GetTexture() const {
  return m_texture;
}

// Turns pixels into fractions of the texture, with each side moved inwards by its border. For 80
// by 40 pixels at the origin of a 160 by 80 texture, a border of 8 gives 0.05, 0.1, 0.45 and 0.4.
// Without a texture, or with one of no size, it returns an empty result instead of dividing by
// zero.
Vector4 Sprite::CoordinatesWithin(Vector4 border) const {
  if (!m_texture || m_texture->Width() == 0 || m_texture->Height() == 0) return {};
  const auto width = static_cast<float>(m_texture->Width()), height = static_cast<float>(m_texture->Height());
  const Vector2 min = m_rectangle.Min(), max = m_rectangle.Max();
  return {(min.x + border.x) / width, (min.y + border.y) / height, (max.x - border.z) / width,
          (max.y - border.w) / height};
}

Vector4 Sprite::OuterCoordinates() const {
  const float inset = m_touchesOther ? 0.5f : 0;
  return CoordinatesWithin({inset, inset, inset, inset});
}
Vector4 Sprite::InnerCoordinates() const {
  // Takes the larger of border and inset, so the inner edges don't lie outside the outer ones:
  // with no border, both are half a pixel in.
  const float least = m_touchesOther ? 0.5f : 0;
  return CoordinatesWithin({std::max(m_border.x, least), std::max(m_border.y, least), std::max(m_border.z, least),
                            std::max(m_border.w, least)});
}

Bounds Sprite::GetBounds() const {
  // 80 by 40 pixels at 100 per unit make a box of 0.8 by 0.4.
  const Rectangle box = AroundPivot(m_rectangle.Size() / m_pixelsPerUnit, m_pivot);
  return Bounds::FromMinMax(box.Min(), box.Max());
}

Asset* Sprite::Load(AssetFile file) {
  // Shared with all that ask for the texture itself.
  auto* texture = static_cast<Texture*>(file.find(WithoutEnding(file.path), ClassOf<Texture>()));
  if (!texture) throw FormatError(file.path + " is not a valid image");
  // The sprite covers the whole image, with the defaults of Make: pivot in the middle and 100
  // pixels per unit.
  return Make(texture, {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())});
}

// Splits "ui/common#btn_red" at its last '#': the sprite is "btn_red", and the atlas is asked for
// as "common", without its folder. A path without the mark isn't one of an atlas and gives null.
Asset* Sprite::Expect(std::string_view path) {
  const size_t mark = path.rfind('#');
  if (mark == path.npos) return nullptr;
  const Ref<Sprite> sprite = New<Sprite>();
  sprite->SetName(path.substr(mark + 1));
  sprite->SetPath(path);
  // While the answer is synchronous, the caller can still report that there is no such sprite.
  const auto isAsking = std::make_shared<bool>(true);
  // May run within Ask or long after this function has returned, so it owns a copy of the path and
  // shares the flag.
  const auto deliver = [sprite, isAsking, whole = std::string(path)](Asset* atlas) {
    // The placeholder may have been destroyed while the atlas was on its way.
    if (!sprite) return;
    if (const auto* found = atlas ? dynamic_cast<Sprite*>(atlas->FindPart(sprite->Name())) : nullptr) {
      sprite->TakeContent(*found);
    } else if (*isAsking) {
      DestroyNow(sprite);
    } else {
      // By now the caller has the placeholder and may be showing it, so it stays as it is, without
      // a texture, and a warning is all that is left.
      WarnOfMistake("There is no sprite \"" + whole + "\"");
    }
  };
  AtlasRequests::Ask(std::string(BareName(path.substr(0, mark))), AtlasRequests::Deliver(deliver));
  *isAsking = false;
  return sprite;
}

void Sprite::TakeContent(const Asset& original) {
  // The original must be a sprite too, as the cast doesn't check it. The name is not taken over.
  const auto& other = static_cast<const Sprite&>(original);
  m_texture = other.m_texture;
  m_rectangle = other.m_rectangle;
  m_border = other.m_border;
  m_pivot = other.m_pivot;
  m_pixelsPerUnit = other.m_pixelsPerUnit;
  m_touchesOther = other.m_touchesOther;
  if (!other.Path().empty()) SetPath(other.Path());  // a copy shows the same, so a template may keep it by that name
  // Comes last, so that listeners find every field already replaced.
  m_changed();
}

Sprite* SpriteAtlas::Find(std::string_view name) const {
  for (const Ref<Sprite>& sprite : m_sprites) {
    // The first of several sprites with one name wins, which is why CheckSprite warns of the later
    // ones.
    if (sprite && sprite->Name() == name) return sprite;
  }
  return nullptr;
}

std::vector<Sprite*> SpriteAtlas::CopyAll() const {
  std::vector<Sprite*> copies;
  for (const Ref<Sprite>& sprite : m_sprites) {
    if (sprite) copies.push_back(Instantiate(*sprite));
  }
  return copies;
}

void SpriteAtlas::TakeContent(const Asset& original) {
  for (Sprite* copy : static_cast<const SpriteAtlas&>(original).CopyAll()) {
    // Cuts off the "(Clone)" that copying appends, or Find() would miss the sprite. Searching from
    // the end keeps earlier brackets: "a(b)(Clone)" becomes "a(b)".
    copy->SetName(copy->Name().substr(0, copy->Name().rfind('(')));
    m_sprites.emplace_back(copy);
  }
  m_changed();
}

void SpriteAtlas::SetSprites(std::vector<Ref<Sprite>> sprites) {
  // After the swap, `sprites` holds the old ones. Those that are also in the new list must
  // survive: going from a, b to b, c destroys just a.
  m_sprites.swap(sprites);
  for (const Ref<Sprite>& old : sprites) {
    if (std::ranges::none_of(m_sprites, [&](const Ref<Sprite>& sprite) { return sprite.IsSame(old); })) DestroyNow(old);
  }
  m_changed();
}

void SpriteAtlas::AtDestruction() {
  for (const Ref<Sprite>& sprite : m_sprites) DestroyNow(sprite);
}

namespace {

// Only warns; the sprite joins the atlas all the same. It must be called before the sprite is
// added to `others`, or each one would count as a repetition of itself.
void CheckSprite(const AssetFile& file, const DescriptionLine& line, const Sprite& sprite,
                 const std::vector<Ref<Sprite>>& others) {
  const Rectangle& place = sprite.GetRectangle();
  const std::string name = "the sprite \"" + sprite.Name() + "\" ";
  // Written as a negation so that a size that is not a number is caught too.
  if (!(place.width > 0 && place.height > 0)) {
    WarnOfLine(file, line, name + "has no size");
  } else if (const Texture* texture = sprite.GetTexture(); texture && texture->Width() > 0) {
    const Vector2 size{static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    const bool isInside = place.x >= 0 && place.y >= 0 && place.Max().x <= size.x && place.Max().y <= size.y;
    if (!isInside) WarnOfLine(file, line, name + "reaches beyond its texture");
  }
  const bool isRepeated =
      std::ranges::any_of(others, [&](const Sprite* other) { return other->Name() == sprite.Name(); });
  if (isRepeated) WarnOfLine(file, line, name + "is never used, because an earlier one has its name");
}

Sprite* ReadSprite(const DescriptionLine& line, Texture* texture, std::string_view atlas) {
  Vector4 border;
  // In "sprite btn_red 0 0 80 40 border 8 8 8 8", words 2 to 5 are the rectangle, and the border
  // begins at word 7. Without the word "border" it stays empty.
  if (line.Word(6) == "border") border = {line.Number(7), line.Number(8), line.Number(9), line.Number(10)};
  Sprite* sprite = Sprite::Make(texture, {line.Number(2), line.Number(3), line.Number(4), line.Number(5)}, {0.5f, 0.5f},
                                100, border);
  sprite->SetName(line.Word(1));
  // The same form, atlas#sprite, that Sprite::Expect takes apart.
  sprite->SetPath(std::string(atlas) + "#" + sprite->Name());
  return sprite;
}

}  // namespace

Asset* SpriteAtlas::Load(AssetFile file) {
  Texture* texture = nullptr;
  std::vector<Ref<Sprite>> sprites;
  ReadDescription(file, [&](const DescriptionLine& line) {
    if (line.Word(0) == "texture") {
      // Each sprite takes the texture known at its line, so one read earlier would have none. A
      // further texture line is allowed and applies to the sprites after it.
      if (!texture && !sprites.empty()) throw FormatError("the texture must come before its sprites");
      texture = static_cast<Texture*>(file.find(line.Word(1), ClassOf<Texture>()));
      if (!texture) throw FormatError("there is no texture \"" + std::string(line.Word(1)) + "\"");
    } else if (line.Word(0) == "sprite") {
      const Ref<Sprite> sprite = ReadSprite(line, texture, WithoutEnding(file.path));
      CheckSprite(file, line, *sprite, sprites);
      sprites.push_back(sprite);
    } else {
      throw FormatError("an atlas has no \"" + std::string(line.Word(0)) + "\"");
    }
  });
  if (!texture) {  // sprites without a picture would be white rectangles
    // No atlas owns them yet, so they have to be destroyed here.
    for (const Ref<Sprite>& sprite : sprites) DestroyNow(sprite);
    throw FormatError(file.path + ": the atlas has no texture");
  }
  SpriteAtlas* atlas = New<SpriteAtlas>();
  atlas->m_sprites = std::move(sprites);
  // Needs the complete list, since each sprite is compared with all the others.
  atlas->FindTouching();
  return atlas;
}

// Sprites that overlap are parts of one picture, and may show what surrounds them.
void SpriteAtlas::FindTouching() {
  const auto gapBetween = [](const Rectangle& one, const Rectangle& other) {
    // The largest of the four distances is the gap, and it is negative if the two overlap. A
    // sprite that ends at x = 80 has a gap of 0 to one beside it that starts at 80, and of 2 to
    // one that starts at 82.
    return std::max({one.x - other.Max().x, other.x - one.Max().x, one.y - other.Max().y, other.y - one.Max().y});
  };
  for (const Ref<Sprite>& sprite : m_sprites) {
    sprite->m_touchesOther = std::ranges::any_of(m_sprites, [&](const Sprite* other) {
      const float gap = gapBetween(sprite->m_rectangle, other->m_rectangle);
      // Less than a pixel apart counts as touching. A sprite is also compared with itself, but if
      // it has a size that gap is negative and doesn't count.
      return gap >= 0 && gap < 1;
    });
  }
}

}  // namespace Engine
