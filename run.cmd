@echo off
rem Builds Tovin when something has changed, and starts it.
setlocal
cd /d "%~dp0"
set DOTNET_CLI_TELEMETRY_OPTOUT=1
set DOTNET_NOLOGO=1
where dotnet >nul 2>nul
if errorlevel 1 (
  echo Tovin needs the .NET 10 SDK: https://dotnet.microsoft.com/download 1>&2
  pause
  exit /b 1
)
rem Only here does this window stay open for long enough to be read.
if not exist artifacts\Tovin\Tovin.exe (
  echo Building Tovin. The first time this takes a few minutes. 1>&2
  if not exist "%SystemRoot%\System32\msvcp140_1.dll" (
    echo The voices that can be downloaded need Microsoft's Visual C++ runtime: 1>&2
    echo   x64    https://aka.ms/vs/17/release/vc_redist.x64.exe 1>&2
    echo   ARM64  https://aka.ms/vs/17/release/vc_redist.arm64.exe 1>&2
  )
)
dotnet publish src\Tovin -c Release --use-current-runtime -p:PublishReadyToRun=true -o artifacts\Tovin -v quiet --nologo
if errorlevel 1 (
  pause
  exit /b 1
)
start "" artifacts\Tovin\Tovin.exe %*
