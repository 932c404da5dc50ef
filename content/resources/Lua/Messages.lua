-- Hears the messages of the native side, which has one callback for all of them. This module hands each message to the
-- function of its key.
--
--   Messages.Listen("RPGBattle:action_finish_battle", function(record) print(record) end)
local Messages = {}

local listeners = {} -- by key

MsgManager.SetMsgToLuaCbk(function(key, text)
  if listeners[key] then listeners[key](text) end
end)

-- In place of the key's function before; nil ends it.
function Messages.Listen(key, onMessage) listeners[key] = onMessage end

return Messages
