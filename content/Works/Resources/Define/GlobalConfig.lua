-- Numbers of the game that the client asks for.
GlobalConfig = {}

-- Memory in MB from which the client makes room; 0 is no limit.
function GlobalConfig.GetMaxMonoUsedSize()
  return 512
end

-- Seconds over which the frame rate is averaged.
function GlobalConfig.GetAnalysisAverageFPSDelay()
  return 10
end
