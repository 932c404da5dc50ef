#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/device/DeviceTexts.h"
#include "core/device/Program.h"
#include "core/json/JSONObject.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"

using Engine::Table;
using Engine::Value;
using Numbers = std::vector<int32_t>;

namespace {

void OpenUrlByString(std::string_view text) {
  const JSONObject links(text);
  for (int32_t index = 0; links.IsArray() && index < links.list_count(); ++index) {
    OpenURL(StringToUri(links.GetListAt(index).GetField("event").str()));
  }
}

template <class T>
Value Checked(const std::optional<T>& read, const std::string& text) {
  if (!read) throw Engine::FormatError("The parameter cannot be read: " + text);
  return *read;
}

// Null for a type that messages don't have.
Value ReadParameter(std::string_view type, const std::string& text) {
  if (type == "string") return text;
  if (type == "bool") return Checked(Engine::ReadBool(text), text);
  if (type == "int") return Checked(Engine::ReadInt32(text), text);
  if (type == "float") return Checked(Engine::ReadFloat(text), text);
  return {};
}

// Reads [{"event": ..., "params": [[name, type, value], ...]}, ...] and reports each message.
void GetMsgParamsByString(std::string_view text, const Engine::Callback<void(std::string, Table)>& tell) {
  const JSONObject messages(text);
  for (int32_t index = 0; messages.IsArray() && index < messages.list_count(); ++index) {
    const JSONObject message = messages.GetListAt(index);
    const JSONObject given = message.GetField("params");
    Table parameters;
    for (int32_t place = 0; given.IsArray() && place < given.list_count(); ++place) {
      const JSONObject parameter = given.GetListAt(place);
      const std::string name = parameter.GetListAt(0).str();
      if (parameters.Contains(name)) continue;
      const Value value = ReadParameter(parameter.GetListAt(1).str(), parameter.GetListAt(2).str());
      if (!value.IsNull()) parameters.Set(name, value);
    }
    tell(message.GetField("event").str(), parameters);
  }
}

void BroadcastMsgToNativeWithParam(std::string_view key, const Engine::ScriptTable& given) {
  Table parameters;
  if (given) {
    for (const auto& [name, value] : given.Entries()) parameters.Set(name.Text(), value);
  }
  MsgManager::Broadcast(key, parameters);
}

void Send(std::string_view plugin, std::string_view action, const Table& parameters = Table()) {
  MsgManager::Broadcast(MsgHelper::Action(plugin, action), parameters);
}

Value ListOf(const auto& numbers) {
  return Engine::Conversion<std::remove_cvref_t<decltype(numbers)>>::To(numbers);
}

void InitGridBasicInfoNew(int32_t size, const Numbers& ids, const Numbers& x, const Numbers& y,
                          const std::vector<float>& worldX, const std::vector<float>& worldZ, const Numbers& canWalk,
                          const Numbers& needBlock) {
  Send("MainCityNpc", "action_init_grid_basic_info_new",
       {{"size", size},
        {"grid_id_list", ListOf(ids)},
        {"x_list", ListOf(x)},
        {"y_list", ListOf(y)},
        {"pos_x_list", ListOf(worldX)},
        {"pos_z_list", ListOf(worldZ)},
        {"can_walk_list", ListOf(canWalk)},
        {"need_block_list", ListOf(needBlock)}});
}

void UpdateNpcGridInfo(const Numbers& ids, const Numbers& statuses, const Numbers& areas) {
  if (!areas.empty()) Send("MainCityNpc", "action_update_grid_info_by_area", {{"area_gid_list", ListOf(areas)}});
  if (ids.empty()) return;
  Send("MainCityNpc", "action_update_grid_info_by_build",
       {{"id_list", ListOf(ids)}, {"status_list", ListOf(statuses)}});
}

void DescribeFixedMessages(Engine::TypeInfo<MVUtil>& type) {
  using Text = std::string_view;
  // Sends "SLGBattle:action_start_battle" with the text under "battle_input". The program has no map battle: this and
  // the other messages to "SLGBattle" are for scripts that listen.
  type.Method<[](Text input) {
        Send("SLGBattle", "action_start_battle", {{"battle_input", input}});
      }>("StartSLGBattle")
      // Sends "SLGBattle:action_pause_battle", for scripts that listen.
      .Method<[] { Send("SLGBattle", "action_pause_battle"); }>("PauseSLGBattle")
      // Sends "SLGBattle:action_resume_battle", for scripts that listen.
      .Method<[] { Send("SLGBattle", "action_resume_battle"); }>("ResumeSLGBattle")
      // Sends "SLGBattle:action_replay_battle", for scripts that listen.
      .Method<[] { Send("SLGBattle", "action_replay_battle"); }>("ReplaySLGBattle")
      // Sends "SLGBattle:action_quit_battle", for scripts that listen. The text has no effect.
      .Method<[](Text) { Send("SLGBattle", "action_quit_battle"); }>("EndSLGBattle")
      // Sends "DragonFeed:action_start_feed" with the texts under "input" and "config", for scripts that listen: the
      // program has no such scene.
      .Method<[](Text input, Text config) {
        Send("DragonFeed", "action_start_feed", {{"input", input}, {"config", config}});
      }>("StartDragonFeed")
      // Sends "DragonFeed:action_change_feed_dragon" with the texts under "input" and "config", for scripts that
      // listen.
      .Method<[](Text input, Text config) {
        Send("DragonFeed", "action_change_feed_dragon", {{"input", input}, {"config", config}});
      }>("ChangeFeedDragon")
      // Sends "CardBattle:action_guide_model_clicked" with the model under "trans", for scripts that listen.
      .Method<[](Engine::Node* model) {
        Send("CardBattle", "action_guide_model_clicked", {{"trans", model}});
      }>("NotifyCardBattleModelClicked")
      // Lets the bar of the loading screen follow the downloads from one share to another (0 to 1). Without any it
      // shows the second one at once.
      .Method<[](float least, float most) {
        Send("Loading", "action_check_progress",
             {{"cur_min_progress", least}, {"cur_max_progress", most}, {"lb_id", 62079}});
      }>("UpdateLoadingProgress")
      // Gives the townspeople the city's grid: its size, then for each cell the id, column and row, place in the world,
      // whether people walk there and whether it blocks. All lists belong together.
      .Method<&InitGridBasicInfoNew>("InitGridBasicInfoNew")
      // Tells the townspeople of cells that have changed: ids with their new statuses (0 is a wall), and in `areas` the
      // ids of cells that no longer block.
      .Method<&UpdateNpcGridInfo>("UpdateNpcGridInfo");
}

}  // namespace

void MVUtil::DescribeMessages(Engine::TypeInfo<MVUtil>& type) {
  type.Method<&OpenURL>("OpenURL")
      // Opens the "event" of each entry of a JSON list as a link.
      .Method<&OpenUrlByString>("OpenUrlByString")
      // Reads a JSON list of messages and calls the function with the key and the parameters of each.
      .Method<&GetMsgParamsByString>("GetMsgParamsByString")
      // Sends a message such as "RPGBattle:action_skip_battle" to the program, with a text that arrives under "str".
      .Method<[](std::string_view key, std::string_view text) {
        MsgManager::Broadcast(key, {{"str", text}});
      }>("BroadcastMsgToNative")
      // Sends a message to the program with a table of parameters.
      .Method<&BroadcastMsgToNativeWithParam>("BroadcastMsgToNativeWithParam")
      // The function that hears what the program tells the scripts, called with a key and a text, mostly JSON. There is
      // only one: share it, as the sample's Lua/Messages.lua does. An error in it is not logged.
      .Method<&MsgManager::SetMsgToLuaCbk>("SetBroadcastMsgToLuaCbk");
  DescribeFixedMessages(type);
}
