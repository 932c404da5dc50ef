local Story = {}

local Home, SampleStory = require("Home"), require("SampleStory")

function Story.Open()
  SampleStory.Open(function(_, isLast)
    if isLast then Home.Open("The story is over.") end
  end)
end

Story.Close = SampleStory.Close

return Story
