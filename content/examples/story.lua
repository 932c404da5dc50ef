-- Plays the sample story and the building tutorial, then triggers a guide and finishes its steps. The modules are in
-- content/resources/Lua/; without StoryPilot you tap yourself.
--
--   ./run --offline --script content/examples/story.lua
local SampleStory, SampleGuide = require("SampleStory"), require("SampleGuide")

SampleGuide.Open({
  buildings = 2,
  onStep = function(step) print("guide step " .. step:ToString()) end,
  onEnd = function(id)
    print("guide " .. id .. " is done")
    SampleGuide.Close()
    Engine.Application.Quit()
  end,
})

SampleStory.Open(function(path, isLast)
  print(path .. " is complete")
  if not isLast then return end
  SampleStory.Close()
  SampleGuide.Announce("建筑建造成功")
end)

require("StoryPilot").Start()
