// All test programs use the precompiled header of this file.
