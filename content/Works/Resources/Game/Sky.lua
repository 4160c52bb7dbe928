-- Day and night, and the weather, pass by themselves while the player is in the world. Rain shows at high quality only.
Sky = Sky or { hour = 0, left = 0 }   -- the present hour, and how many of its seconds are left

local hours = {   -- the hours of a day, with their lengths in seconds
  { time = "DayTime", lasts = 150 },
  { time = "DayTime", lasts = 40, rains = true },
  { time = "DayTime", lasts = 60 },
  { time = "Dusk", lasts = 50 },
  { time = "Night", lasts = 40 },
  { time = "Night", lasts = 40, rains = true },
  { time = "Morning", lasts = 60 },
}

function Sky.Update(seconds)
  Sky.left = Sky.left - seconds
  if Sky.left > 0 then return end
  Sky.hour = Sky.hour % #hours + 1
  local hour, weather = hours[Sky.hour], Client.WeatherManager.Instance
  Sky.left = hour.lasts
  Client.EnviromentTimeManager.Instance:UpdateEnviroment(Client.TimeEnum[hour.time])
  local isDark = hour.time == "Night"
  if City.isDark ~= isDark then City.LightDoors(isDark) end
  weather:Run()
  weather:ChangeWeather(Client.WeatherEnum[hour.rains and "Rain" or "Fine"])
end
