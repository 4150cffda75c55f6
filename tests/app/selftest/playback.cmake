set(program_environment "KEST_PROGRAM=$<TARGET_FILE:kest-karaoke>;LC_ALL=C.UTF-8")

# A run that judges real time has the machine to itself, so keep it short. It is repeated once when all that failed
# matches `measures`.
function(real_time_run name measures driver run)
  add_test(NAME ${name}.${run} COMMAND ${CMAKE_SOURCE_DIR}/tests/tools/repeat-if-late ${measures}
    ${CMAKE_CURRENT_SOURCE_DIR}/${driver} ${run})
  set_tests_properties(${name}.${run} PROPERTIES TIMEOUT 300 RUN_SERIAL TRUE ENVIRONMENT "${program_environment}")
endfunction()
foreach(run demo-song own-song rotation-killed-and-resumed rotation-for-a-time)
  real_time_run(playback ": (cdgFrameCadenceObserved|cdgCadence|pauseStable|processedOutputPaused)$" check-playback ${run})
endforeach()
real_time_run(night ": (controlSettingsPersist|directSeekWins)$" play-night playback-responsiveness)
real_time_run(night "handoff.*: ([ab]Playing|[ab]Paused|crossfader)$" play-night music-eq-isolation)

# They can fail, however busy the machine is
foreach(run silent-song empty-lyrics no-sound-server report-is-a-folder rotation-without-enough-music
    lyrics-beside-own-music)
  add_test(NAME playback.${run} COMMAND ${CMAKE_CURRENT_SOURCE_DIR}/check-playback ${run})
  set_tests_properties(playback.${run} PROPERTIES TIMEOUT 240 PROCESSORS 2 COST 100 ENVIRONMENT "${program_environment}")
endforeach()
