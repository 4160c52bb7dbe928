-- English texts by key. "Game.SetLanguageType" chooses the table.
return {
  hello = "Welcome, commander",
  server_busy = "The server is busy. Try again later.",
  market = "Market",
  bantotransfercastle = "This castle is being moved",
  unOpenFunc = "This will open later",
  shoot_tower_red = "Nothing can stand there",
  hint = "Please note",
  confirm = "Yes",
  cancel = "No",

  -- The update screen
  loading_tips_3 = "Comparing versions",
  GetWebPatchManifest = "Fetching the list of files",
  GetDonwloadList = "Comparing files",
  DownloadWebFiles = "Downloading",
  downloading = "Downloading at {0}: {1} of {2}, pack {3} of {4}",
  Unzipping = "Unpacking",
  DownloadOver = "Everything is there",
  downloadpatchmanifestfail = "The list of files can't be fetched. Trying again",
  faildownloadfail = "The download failed. Trying again",
  filecheckinvaildfail = "Some files arrived damaged. Trying again",
  foundnewversionapp = "Version {0} has to be installed",
  tip_goto_renew = "Install it",
  tip_out_game = "Leave the game",
  fixapptip = "A repair deletes all downloads and ends the game",
}
