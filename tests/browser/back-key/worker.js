// The test runs its calls here, because only an extension's worker may use `chrome.tabs`.
