-- Plays the sample stage of the fight game against the computer, and tells how it goes:
--
--   ./run --offline --step 0.063 --script content/examples/fight_solo.lua

local Fight = require("Fight")

local shot
MavoGame.GameServerManager.Instance.OnFrameDone:Add(function(frame)
  local current = MavoGame.GameShotMgr.Instance:GetCurShotID()
  if current ~= shot and current > 0 then
    print(string.format("frame %d: shot %d, %d HP", frame, current, MavoGame.CPlayerMgr.GetMaster():GetHP()))
  end
  shot = current
end)

Fight.PlaySolo(function(isWon)
  print(isWon and "won" or "lost")
  Engine.Application.Quit()
end)
