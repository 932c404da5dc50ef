/*
 * Gives the walker tests one fixture for several kinds of manager, chosen by the name of the
 * class. The constructor registers the manager, defines Lua helpers and sends the grid; after
 * that, tests send messages and read what the callbacks noted. The kinds differ in the prefix of
 * their messages and in how the grid is sent, as JSON text or as lists, and the script's Send and
 * SendGrid hide this.
 */
#pragma once

#include <gtest/gtest.h>

#include "city/walkers/WalkerManagers.h"
#include "core/bus/MsgManager.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

// A manager with a grid of 10 x 10 cells: a wall at x = 4 for y from 1 to 7, and a building from (7, 6) to (8, 7). The
// id of a cell is 10 x + y. Scripts have `manager`, `figure`, `Send(action, str, more)` and the list `calls` that
// `Note` writes to.
class WalkerWorld : public GameWorld {
 public:
  // The closing brace is missing so that further members can be appended. Cell 87 is (8, 7), a
  // corner of the building, and the list names it twice among the building's four cells.
  static constexpr std::string_view kRunToBuilding =
      R"({"grid": 87, "speed": 2, "ignore_diagonal": 0, "grid_list": [76, 86, 77, 87, 87])";

  explicit WalkerWorld(const std::string& kind) : isJson(kind.starts_with("City")), isOlder(kind.ends_with("_old")) {
    Step();  // a measurement of time that begins at 0 counts as not begun
    manager = static_cast<City::WalkerManager*>(Make("manager")->Add(kind));
    SetGlobal("manager", manager);
    SetGlobal("figure", figure);
    SetGlobal("isJson", isJson);
    const Engine::Callback<void(std::string, Engine::Table)> broadcast = [](std::string key, Engine::Table table) {
      MsgManager::Broadcast(key, table);
    };
    SetGlobal("Broadcast", Engine::Conversion<std::remove_const_t<decltype(broadcast)>>::To(broadcast));
    // The manager must listen before the grid is sent, or the message would be lost. Cells are
    // half a unit apart, so cell 87 lies at (4, 3.5). A test may set the global `height` and call
    // SendGrid again; unset, it counts as 0. Without an entry `trans` a message concerns `figure`.
    Run(R"(
      calls = {}
      function Note(...) calls[#calls + 1] = table.concat({...}, " ") end
      function Send(action, str, more)
        local message = more or {}
        message.str, message.trans = str, message.trans or figure
        Broadcast((isJson and "CityPathFindMgr:" or "MainCityNpc:") .. action, message)
      end
      function SendGrid(size, count)
        local m = {size = size, grid_id_list = {}, x_list = {}, y_list = {}, pos_x_list = {}, pos_z_list = {},
                   can_walk_list = {}, need_block_list = {}}
        local cells = {}
        for id = 0, count - 1 do
          local x, y, n = id // 10, id % 10, id + 1
          local isWall = (x == 4 and y >= 1 and y <= 7) or (x >= 7 and x <= 8 and y >= 6 and y <= 7)
          m.grid_id_list[n], m.x_list[n], m.y_list[n], m.pos_x_list[n], m.pos_z_list[n] = id, x, y, x / 2, y / 2
          m.can_walk_list[n], m.need_block_list[n] = isWall and 0 or 1, 0
          cells[n] = ('{"grid_id":%d,"x":%d,"y":%d,"can_walk":%d,"position":{"x":%g,"y":%g,"z":%g}}')
            :format(id, x, y, isWall and 0 or 1, x / 2, height or 0, y / 2)
        end
        if not isJson then return Send("action_init_grid_basic_info_new", nil, m) end
        Send("action_init_grid_basic_info", ('{"size":%d,"grid_id_2_coord_list":[%s]}'):format(size, table.concat(cells, ",")))
      end
      manager:AddListener()
      SendGrid(10, 100)
    )");
  }

  // `more` holds further entries of the message, as Lua.
  void Send(std::string_view action, std::string_view json, std::string_view more = "callback = Note") {
    // The long brackets let JSON pass with its quotes and square brackets unescaped.
    Run("Send('" + std::string(action) + "', [==[" + std::string(json) + "]==], {" + std::string(more) + "})");
  }
  // Further members have to begin with a comma. The worker starts on cell 13, which is (1, 3).
  void AddWorker(std::string_view members = R"(, "not_loaf": true)", std::string_view more = "") {
    Send("action_add_worker",
         R"({"ori_id": 13, "speed": 2, "ignore_diagonal": 0, "standby_interval": 1)" + std::string(members) + "}",
         more);
  }
  void RunToBuilding(std::string_view members = "", std::string_view more = "callback = Note") {
    Send("action_worker_run", std::string(kRunToBuilding) + std::string(members) + "}", more);
  }

  // Doesn't empty the list, so each reading holds the calls since the beginning.
  std::string Calls() { return Run("return table.concat(calls, '; ')"); }
  std::vector<std::string> Errors() const { return log.Texts(Engine::LogType::Error); }
  // Requires that the figure already has a walker, since the result is dereferenced without a
  // check.
  City::Walker& Walker() const { return *figure->Get<City::Walker>(); }
  bool IsWall(int x, int y) const { return manager->Planner()->Grid().IsWall(x, y); }

  const bool isJson, isOlder;
  Engine::Ref<City::WalkerManager> manager;
  // Made before the constructor's body runs, which hands it to the scripts.
  Engine::Ref<Engine::Node> figure = Make("figure", Make("walkers"));
};
