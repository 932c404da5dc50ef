/*
 * Keeps five battle tables as parsed records that the main thread reads without a lock while
 * another thread replaces them. The ways to load differ only in the function they give to Load,
 * which fetches a table's text by its name. Load parses the texts in a fixed order and swaps each
 * table in as soon as it is parsed. The getters then read whatever pointer is current.
 */
#include "data/tables/JsonGameData.h"

#include <atomic>
#include <memory>
#include <mutex>

#include "core/json/JsonFile.h"
#include "engine/device/Work.h"
#include "engine/values/Error.h"
#include "engine/values/RecordJson.h"

namespace {

// A table that one thread replaces while the main thread reads it.
template <class Content>
class ReplacedTable {
 public:
  // Null until the first Replace.
  const Content* Get() const { return m_current; }
  // One thread at a time.
  void Replace(Content content) {
    auto next = std::make_shared<const Content>(std::move(content));
    // The new content is published before the old owner is posted away. When the posted function
    // runs on the main thread, a new Get can no longer return the old content. At the first load
    // the old owner is null and nothing is freed.
    m_current = next.get();
    // The main thread may still be reading the old one. It is freed on that thread, when the next frame begins.
    Engine::Post([old = std::exchange(m_owner, std::move(next))] {});
  }

 private:
  std::atomic<const Content*> m_current = nullptr;
  // Only Replace touches it. Readers take the atomic pointer, since a shared_ptr must not be read
  // while another thread assigns it.
  std::shared_ptr<const Content> m_owner;
};

template <class Row>
class RowTable : public ReplacedTable<Engine::Dictionary<int32_t, Row>> {
 public:
  const Row* Find(int32_t id) const {
    const auto* rows = this->Get();
    return rows ? rows->Find(id) : nullptr;
  }
};

RowTable<GameMaxHero> heroes;
ReplacedTable<std::vector<int32_t>> basicList;
RowTable<SkillEffectCobra> skillEffects;
RowTable<CardSkillCobra> cardSkills;
ReplacedTable<BattleConstCobra> constants;

template <class Content>
void Replace(ReplacedTable<Content>& table, const std::string& text) {
  // Parsed before the swap, so a text that doesn't fit throws while the old table is still in
  // place.
  table.Replace(Engine::FromJson<Content>(text));
}

// Turns an absent member into an error that names the table.
JSONObject MemberOf(const JSONObject& json, const std::string& name) {
  const JSONObject member = json.GetField(name);
  if (!member) throw Engine::KeyMissing("The battle tables lack " + name + ".");
  return member;
}

}  // namespace

void JsonGameData::Load(const std::function<std::string(const std::string&)>& textOf) {
  static std::mutex mutex;  // two loads at once would mix their tables
  std::lock_guard lock(mutex);
  // The order decides what a failed load leaves behind: if the third text is missing, heroes and
  // basicList are new already, while the other three tables are the old ones.
  Replace(heroes, textOf("game_max_hero"));
  Replace(basicList, textOf("game_basic_cobra"));
  Replace(skillEffects, textOf("game_skill_effect_cobra"));
  Replace(cardSkills, textOf("game_card_skill_cobra"));
  Replace(constants, textOf("game_battle_const_cobra"));
}

void JsonGameData::LoadJsonStr(const std::string& json, const Engine::Callback<void()>& callback) {
  // Captured by value, because the worker runs when the caller's arguments may be gone. If Init
  // throws, the Post is not reached, so the callback tells of success only.
  Engine::RunOnWorker([=] {
    Init(JSONObject(json));
    Engine::Post(callback);
  });
}

void JsonGameData::LoadJsonStr(const Texts& texts, const Engine::Callback<void()>& callback) {
  Engine::RunOnWorker([=] {
    Init(texts);
    Engine::Post(callback);
  });
}

void JsonGameData::Init(const JSONObject& texts) {
  // Here the members are strings that contain JSON, so str() yields the text to parse.
  Load([&](const std::string& table) { return MemberOf(texts, table).str(); });
}

void JsonGameData::Init(const Texts& texts) {
  Load([&](const std::string& table) { return texts.At(table); });
}

void JsonGameData::DocumentInit(const JSONObject& tables) {
  // The members are JSON values themselves. print() makes text of them again, so that both forms
  // go through the same parser.
  Load([&](const std::string& table) { return MemberOf(tables, table).print(); });
}

void JsonGameData::LoadGameJson(const std::string& path) {
  DocumentInit(ReadJsonFile(path));
}

const GameMaxHero* JsonGameData::GetMaxHeroByID(int32_t id) {
  return heroes.Find(id);
}
const CardSkillCobra* JsonGameData::GetCardSkillCobraByID(int32_t id) {
  return cardSkills.Find(id);
}
const SkillEffectCobra* JsonGameData::GetSkillEffectCobraByID(int32_t id) {
  return skillEffects.Find(id);
}
const std::vector<int32_t>* JsonGameData::GetBasicCobra() {
  return basicList.Get();
}
const BattleConstCobra* JsonGameData::GetBattleConstCobra() {
  return constants.Get();
}
