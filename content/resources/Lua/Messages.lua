-- Hears the messages of the native side, which has one callback for all of them. This module hands each message to the
-- function of its key.
--
--   Messages.Listen("RPGBattle:action_finish_battle", function(record) print(record) end)
local Messages = {}

local listeners = {} -- by key
local errors = {}

-- The native side drops errors of this function. The next update raises them again, and there they are logged.
MsgManager.SetMsgToLuaCbk(function(key, text)
  if not listeners[key] then return end
  local hasSucceeded, message = xpcall(listeners[key], debug.traceback, text)
  if not hasSucceeded then table.insert(errors, message) end
end)
table.insert(OnUpdate, function()
  if #errors > 0 then error(table.remove(errors, 1), 0) end
end)

-- In place of the key's function before; nil ends it.
function Messages.Listen(key, onMessage) listeners[key] = onMessage end

return Messages
