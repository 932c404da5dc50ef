-- The sample's texts. The fight game asks for them by document, id and field.
DataDocm = {}

local documents = {
  doc_fightgame = {
    [1] = { name = "Ogre" },
    [2] = { name = "Medic" },
    [3] = { name = "Stay close! The ogre comes through that gate." },
    [4] = { name = "Something stirs in the arena." },
  },
}

function DataDocm.GetFieldCustom(document, id, field)
  local entry = (documents[document] or {})[id]
  return entry and entry[field]
end

return DataDocm
