-- What the client asks about soldiers. A role is a number; its model is found by it.
function GlobalConfig.GetRoleResPath(role)
  return { path = "models/prefabs/role_" .. role }
end

function QualityConfig.GetSordierMaxCount(role) return 200 end   -- its models at once

-- Models of soldiers that have gone wait for the next ones. When memory is short, a part of all models goes,
-- in tenths; otherwise the same part of the waiting ones, but so many of each role stay.
function QualityConfig.GetSoldierRecoverMaxCount() return { 5, 10, 5 } end
function IsOpenSoldierReceive() return true end   -- whether waiting ones may go at all

-- Footprints: nobody leaves any in the air.
local aircraft, feet = Client.SoldierType.Aircraft, Client.TrackType.Human
function GlobalConfig.GetTrackTypeBySoldierType(soldier) return soldier == aircraft and 0 or feet end
function GlobalConfig.GetTrackSwapnDelay(soldier) return 0.5 end   -- seconds between two
function GlobalConfig.IsTrackAvailable(track) return true end
function GlobalConfig.GetTrackResPath(track) return "models/materials/track_human" end
function GlobalConfig.GetTrackScale(track) return 0.1 end
function GlobalConfig.GetTrackDelay(track) return 3 end   -- seconds until one has faded
