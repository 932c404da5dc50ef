-- A window with a button: each tap counts its number up by ten and fills the bar a little more.
local SampleWindow = {}

local Windows = require("Windows")

local LINEAR, OUT_QUAD = 1, 6
local window
local count = 0

local function CountUp()
  MVUINew.TweenNumber(MVUINew.GetTrans(window, "panel/count_btn/number"), count, count + 10, 0.25, LINEAR)
  count = count + 10
  MVUINew.TweenProgressBar(count / 100, 0.25, OUT_QUAD, window, "panel/bar")
end

function SampleWindow.Open()
  -- After a reload this is the cached window, which still shows its number.
  window = Windows.Open("Sample", CountUp)
  count = tonumber(MVUINew.GetComponent("Text", window, "panel/count_btn/number").text)
  MVUINew.TweenTransAlpha(window, 0, 1, 0.3)
end

function SampleWindow.Close() Windows.Close("Sample") end

return SampleWindow
