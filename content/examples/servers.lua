-- Measures how fast each server endpoint answers, and prints the ranking:
--
--   ./run --script content/examples/servers.lua
--
-- The server names the endpoints in a table of its answer to "init". The ranking is kept, so the next start connects to the
-- best one at once. A connection that is lost again goes on with the next.

local Selection = MV.NetSelection.NetSelectionMgr

local function Measure()
  Selection.CheckAndUpdateNetWorkSelection("default", Database.GetTable("sample_net_selection", true).m_data)
  coroutine.yield() -- the first pass begins in the next frame
  while not Selection.has_finish do coroutine.yield() end

  for index, server in ipairs(Selection.GetNetSelectionResultList()) do
    local time = server.is_available and ("%.1f ms"):format(server.total_time) or "no answer"
    print(("%d. %s, %s:%d: %s"):format(index + 1, server.m_net_name, server.m_domain, server.m_port, time))
  end
end

local measuring = coroutine.create(Measure)
table.insert(OnUpdate, function()
  if coroutine.status(measuring) == "dead" then return Engine.Application.Quit() end
  assert(coroutine.resume(measuring))
end)
