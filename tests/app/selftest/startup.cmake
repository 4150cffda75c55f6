# The self-tests of the program's start. Every surface opens once; the other options are spread over those runs.
function(check_startup name)
  add_test(NAME startup.${name} COMMAND ${CMAKE_CURRENT_SOURCE_DIR}/check-startup ${ARGN})
  set_tests_properties(startup.${name} PROPERTIES TIMEOUT 240 PROCESSORS 2 COST 100
    ENVIRONMENT "KEST_PROGRAM=$<TARGET_FILE:kest-karaoke>;LC_ALL=C.UTF-8")
endfunction()
function(check_surface name)
  check_startup(${name} --show-surface=${name} ${ARGN})
endfunction()
function(check_canary name program feed_option)
  add_test(NAME startup.${name}
    COMMAND ${CMAKE_SOURCE_DIR}/tests/tools/update-feed serve ${CMAKE_BINARY_DIR}/update-keys ${feed_option} --
      ${CMAKE_CURRENT_SOURCE_DIR}/check-startup --update-canary-smoke=@/canary.json ${ARGN})
  set_tests_properties(startup.${name} PROPERTIES TIMEOUT 240 PROCESSORS 2
    ENVIRONMENT "KEST_PROGRAM=$<TARGET_FILE:${program}>;LC_ALL=C.UTF-8")
endfunction()

check_surface(main --audience-smoke=@/audience.png --quit-smoke --lifecycle-smoke "--says=14 auxiliary windows")
check_surface(window-menu --command-label-smoke=both)
check_surface(profile-login)
check_surface(theme-editor --theme-smoke=lcars --window-mode-smoke=fullscreen "--says=\"launchWindowMode\": \"fullscreen\"")
check_surface(typography-preview --theme-smoke=windowsXP --theme-smoke-mode=light)
check_startup(settings --settings-smoke-set=Saturday --then --show-surface=settings --settings-smoke-expect=Saturday)
check_surface(settings-search "--settings-search-smoke=detected outputs" --settings-search-expected-pane=Audio
  --settings-search-expected-anchor=audioOutputList)
check_surface(theme-settings)
check_surface(audio-settings)
check_surface(audience-settings)
check_surface(audience-scheduled-ads)
check_surface(ads-settings)
check_surface(keyboard-settings)
check_surface(recovery-settings)
check_surface(library --quit-smoke --quit-busy "--says=UI heartbeat")
check_surface(profiles)
check_surface(profiles-small)
check_surface(remote --remote-queue --remote-port=FREE)
check_surface(diagnostics)
check_surface(sessions)
check_surface(filler --command-label-smoke=icon)
check_surface(recording --quit-smoke --quit-native)
check_surface(soundboard --quit-smoke --quit-close)
check_surface(history --quit-smoke --quit-protected "--says=cancellation verified")
check_surface(statistics --quit-smoke --quit-protected --quit-close)
check_surface(shortcuts --quit-smoke --quit-protected --quit-native)
check_surface(help)
check_surface(help-search)
check_surface(preflight)
check_surface(updates)
check_surface(about --ui-smoke-delay=250)
check_surface(equalizer)
check_surface(remote-requests)
check_surface(lyrics --window-mode-smoke=fullscreen --ui-smoke=@/restart.png)
check_startup(recording-take --recording-smoke=@/take.flac --recording-smoke-duration-seconds=1)
check_canary(canary kest-karaoke-trusting "" "--says=Numeric canary installed")

# They can fail
# The canary leaves update checks switched on; the second run keeps its settings, and outlasts the wait for the first check.
check_startup(canary-without-a-token --update-canary-smoke=@/canary.json --code=2 "--says=access token required"
  --then --window-mode-smoke=maximized --ui-smoke=@/restart.png --ui-smoke-delay=3000)
check_canary(canary-of-a-stranger kest-karaoke "" --code=2 "--says=Update check failed: SSL handshake failed")
check_canary(canary-on-the-servers-word kest-karaoke-trusting "--refuse=test passed" --code=2 "--says=replied: test passed")
check_startup(anchor-of-another-window --show-surface=settings --settings-search-smoke=launch
  --settings-search-expected-anchor=singersPanel --code=2 "--says=Failed checks: settingsSearchSmokePassed")
check_startup(unknown-surface --show-surface=libary --code=2 "--says=Unknown UI smoke surface")
check_startup(forgotten-setting --settings-smoke-expect=Sunday --code=2 "--says=\"settingsSmokePassed\": false")
check_startup(report-is-a-folder "--do=mkdir -p @/surface.png.json" --ui-smoke-delay=3000 --code=2 "--says=UI smoke failed")
check_startup(quit-before-the-verdict --ui-smoke-delay=15000 --code=2
  "--do=until xdotool search --onlyvisible --name 'Kest Music' || ! kill -0 $pid\ndo sleep 0.2\ndone\nkill $pid" --show-surface=filler)
check_startup(take-is-a-folder --recording-smoke=@/home --code=2 "--says=Recording smoke failed")
add_test(NAME startup.take-without-a-sound-server
  COMMAND kest-karaoke --recording-smoke=${CMAKE_CURRENT_BINARY_DIR}/deaf/take.flac --recording-smoke-duration-seconds=1)
set_tests_properties(startup.take-without-a-sound-server PROPERTIES TIMEOUT 60
  ENVIRONMENT "HOME=${CMAKE_CURRENT_BINARY_DIR}/deaf;QT_QPA_PLATFORM=offscreen;PULSE_SERVER=unix:/nowhere" PASS_REGULAR_EXPRESSION "Recording smoke failed: no sound device")
