platform = 'tizen'
configuration = 'master'
